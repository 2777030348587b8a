namespace Vandor.Client;

/// <summary>Things of a level that are hidden together: those with the same number.</summary>
public sealed class HideObjectGroup : Component
{
    public int GroupID;
}
