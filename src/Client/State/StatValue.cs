/*
 * Holds one displayed line as plain mutable fields; its texts start empty rather than null and its
 * kind starts as None.
 */
#nullable enable
namespace Vandor.Client;

/// <summary>Stat line as shown in windows.</summary>
public sealed class StatValue
{
    public eStatKind statKind;
    public GEM_TYPE gemSocketType;
    public int statType,
        itemID,
        optionID;
    public float value;
    public string name = "",
        strValue = "";
}

public enum eStatKind
{
    None,
    Title,
    Stat,
    GemStat,
    Descriptions,
}
