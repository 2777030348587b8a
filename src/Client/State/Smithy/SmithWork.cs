#nullable enable
namespace Vandor.Client;

/// <summary>One of several things to choose between on a piece: an option, a place for magic, a socket, what a relic brings.</summary>
/// <param name="Id">What the server knows it by.</param>
public sealed record SmithChoice(int Id, string Name, string Value = "", bool IsOpen = true)
{
    /// <summary>An item that stands for it, and the colour of the socket that it lies in.</summary>
    public int Item { get; init; }
    public GEM_TYPE Socket { get; init; }
    public bool Matches { get; init; }
}

/// <summary>
/// A work of the smith, without a widget: which pieces it is for, what it costs, what comes of it, and how the server is asked for it. The
/// window and the popups draw any of them alike; the server checks all of it again.
/// </summary>
public abstract class SmithWork
{
    long _piece,
        _material;

    public abstract eBlacksmithTabType2 Kind { get; }

    /// <summary>How it is called when it is asked whether a piece that runs out is worth it; none where only lasting ones are taken.</summary>
    protected virtual eItemChangeType Change => eItemChangeType.None;

    /// <summary>The lists in which its pieces and materials are found.</summary>
    public virtual eSmithList[] Lists => [eSmithList.Equipment];

    public ITEM_INFO? Piece => ConstItem.GetItemInfoBySN(_piece);
    public ITEM_INFO? Material => ConstItem.GetItemInfoBySN(_material);
    public TData_Item? Row => Piece == null ? null : ConstItem.GetItemData(Piece);
    public TData_ItemEquipment? Gear => Piece == null ? null : GExcelTableMgr.ItemEquipmentTable.TryGetData(Piece.item_id);

    /// <summary>How many at once, and the most that can be; 0 where that is no question.</summary>
    public int Count { get; private set; } = 1;
    public virtual int Most => 0;

    /// <summary>The chosen one of <see cref="Choices"/>; -1 for none.</summary>
    public int Choice { get; private set; } = -1;
    public virtual List<SmithChoice> Choices => [];

    // ---- What is chosen

    protected abstract bool IsListed(ITEM_INFO item, TData_Item row, eSmithList list);

    /// <summary>Whether also what I can't wear is worked on.</summary>
    protected virtual bool IsForOthersToo => false;

    /// <summary>Whether a thing that I hold belongs into one of its lists.</summary>
    public bool Suits(ITEM_INFO item, eSmithList list) =>
        ConstItem.GetItemData(item) is { } row && (IsForOthersToo || ConstItem.CheckItemRequirement(row)) && IsListed(item, row, list);

    public virtual void Clear() => (_piece, _material, Count, Choice) = (0, 0, 1, -1);

    /// <summary>Takes a tapped item; answers the list in which the next thing is chosen.</summary>
    public virtual eSmithList Take(ITEM_INFO item, eSmithList list)
    {
        if (Lists.Length > 1 && list == Lists[^1])
        {
            _material = item.serial_number;
            return list;
        }
        SetPiece(item);
        return Lists[^1];
    }

    protected void SetPiece(ITEM_INFO item) => (_piece, Count, Choice) = (item?.serial_number ?? 0, 1, -1);

    protected void SetMaterial(ITEM_INFO? item) => _material = item?.serial_number ?? 0;

    public void SetCount(int count) => Count = Math.Clamp(count, 1, Math.Max(1, Most));

    /// <summary>As many as can be paid for, but one at least.</summary>
    public int MostPaid
    {
        get
        {
            // The price of several is more than several times that of one.
            var chosen = Count;
            for (SetCount(Most); Count > 1 && !CanPay; )
                SetCount(Count - 1);
            var most = Count;
            SetCount(chosen);
            return most;
        }
    }

    public virtual void Choose(int id) => Choice = id;

    /// <summary>What is gone or done with is no longer chosen. What was chosen before the piece waits for it.</summary>
    public virtual void Refresh()
    {
        if (_piece != 0 && (Piece is not { } piece || !Suits(piece, Lists[0])))
            Clear();
        if (Material == null)
            _material = 0;
        SetCount(Count);
    }

    /// <summary>The next try is for one level, and for the option that has just come. To be called while the bag still has what was.</summary>
    public void Follow(List<ITEM_INFO> answer)
    {
        Count = 1;
        if (
            Kind is eBlacksmithTabType2.Tab_OptionReroll or eBlacksmithTabType2.Tab_EnchantMagic
            && Piece is { } before
            && answer
                .Find(item => item.serial_number == _piece)
                ?.equipment_option_list.Find(option => !before.equipment_option_list.Exists(old => old.option_id == option.option_id))
                is { } gained
        )
            Choose(gained.option_id);
    }

    // ---- What it costs

    /// <summary>The currency and how much of it.</summary>
    public virtual (int Currency, long Cost) Price => (ConstItem.Gold, 0);

    /// <summary>Materials, and how many of each.</summary>
    public virtual IReadOnlyList<(int Item, int Needed)> Materials => [];

    /// <summary>Whether all is chosen that must be.</summary>
    protected virtual bool IsChosen => Piece != null;

    /// <summary>How many of a material this work could use.</summary>
    public virtual long Owned(int itemId) => ConstItem.GetItemAmount(itemId, true, true, true, 0);

    public bool HasMaterials => Materials.All(need => Owned(need.Item) >= need.Needed);

    public bool CanPay => ConstUtil.GetCurrency(Price.Currency, false) >= Price.Cost;

    /// <summary>Whether the button is on. Money is asked for when it is tapped.</summary>
    public virtual bool IsReady => IsChosen && HasMaterials;

    /// <summary>What keeps the button off; null when it is on.</summary>
    public string? WhyNot => IsReady ? null : GetLanguageText(HasMaterials ? Lacking ?? "UI_Smithy_ChooseFirst" : "UI_Smithy_NoMaterials");

    /// <summary>The words for it when the bag has nothing that a piece is worked with; null while it has, or where nothing is chosen for that.</summary>
    string? Lacking =>
        Lists[^1] is var list
        && list is eSmithList.MaterialEnchant or eSmithList.EnchantMagic_Material or eSmithList.Gem
        && !ConstItem.GetCurrentItemList().Exists(item => Suits(item, list))
            ? $"UI_Smith_None_{Kind}"
            : null;

    /// <summary>What stands in one of its lists when that is empty.</summary>
    public string TextOfEmpty(eSmithList list) => GetLanguageText(list == Lists[^1] && Lacking is { } lacking ? lacking : "UI_Smith_None");

    // ---- What comes of it

    /// <summary>The piece as it would be, if that is known.</summary>
    public virtual ITEM_INFO? Result => null;

    /// <summary>Chances, warnings and whatever else must be known before.</summary>
    public virtual string Note => "";

    /// <summary>What is still to be done, as long as nothing is chosen.</summary>
    public virtual string Help => $"UI_Smith_Help_{Kind}";

    protected static ITEM_INFO Copy(ITEM_INFO item, int levels = 0, int enchants = 0)
    {
        var copy = new ITEM_INFO();
        ConstItem.CopyItem(copy, item);
        copy.equipment_level += levels;
        copy.enchant_level += enchants;
        return copy;
    }

    /// <summary>The main stat, and by how much it grows or shrinks; a weapon's ends may do so unlike each other.</summary>
    public static string StatText(ITEM_INFO before, ITEM_INFO after)
    {
        var text = ConstItem.GetEquipmentStat(after, out var min, out var max);
        if (before == null || text == null)
            return text ?? "";
        ConstItem.GetEquipmentStat(before, out var oldMin, out var oldMax);
        var (lower, upper) = (min - oldMin, max - oldMax);
        return (lower, upper) == (0, 0) ? text
            : min == 0 || lower == upper ? $"{text} ({Change(upper)})"
            : $"{text} ({Change(lower)} {Change(upper)})";

        static string Change(float by) =>
            by < 0 ? $"{BBC_COLOR_LIGHTRED}▼{GUtilCore.StatToValue(-by)}[-]" : $"{BBC_COLOR_GREEN}▲{GUtilCore.StatToValue(by)}[-]";
    }

    protected static string Red(string text) => $"[d80504]{text}[-]";

    /// <summary>What keeps the work from beginning; whole sentences are hard to read in the darker red.</summary>
    protected static string Obstacle(string key) => $"{BBC_COLOR_LIGHTRED}{GetLanguageText(key)}[-]";

    // ---- Doing it

    /// <summary>Called when the server is asked: not before the player has agreed to all questions and can pay.</summary>
    public Action? Sent;

    protected abstract void Send();

    protected virtual void Analyse(int item, int amount) { }

    /// <summary>Asks the server, after the questions that stand before it.</summary>
    public virtual void Do()
    {
        if (!IsReady)
            return;
        if (!CanPay)
        {
            GameMsgCore.Show_Msg_CurrenyInsufficient(Price.Currency);
            return;
        }
        if (Change == eItemChangeType.None)
        {
            SendNow();
            return;
        }
        var shown = (Price, ChanceText);
        Screen.AskForWhatRunsOut(
            Change,
            Piece!,
            () =>
            {
                if (Terms.Hold(shown, (Price, ChanceText), Records.Changed))
                    SendNow();
            }
        );
    }

    protected void SendNow()
    {
        // The question may have stood for a while.
        if (!IsReady || !CanPay)
            return;
        Analyse(Price.Currency, (int)Math.Min(int.MaxValue, Price.Cost));
        foreach (var (item, needed) in Materials)
            Analyse(item, needed);
        Last = this;
        Sent?.Invoke();
        Send();
        Unanswered.ShowWait();
    }

    /// <summary>What the server was asked for last: its result may offer it again.</summary>
    public static SmithWork? Last { get; private set; }

    static void ForgetHero() => Last = null;

    /// <summary>Whether the result offers to do it once more.</summary>
    public virtual bool Repeats => false;
    public virtual string RepeatText => "";

    /// <summary>What the button says before the first try.</summary>
    public virtual string Caption => GetLanguageText($"UI_Smith_{Kind}");

    /// <summary>The chance of the next try, for works that can fail.</summary>
    public virtual string ChanceText => "";

    /// <summary>What a failure costs besides the price.</summary>
    public virtual string RiskText => "";

    protected string WearText(int loss) =>
        StringFormatKey("UI_Blacksmith_Common_DurabilityWarning", loss)
        + (Piece!.durability - loss < 1 ? " " + GetLanguageText("UI_Blacksmith_Common_DurabilityWarning_Exhauted") : "");

    public void Repeat()
    {
        SetCount(1);
        if (IsReady && CanPay)
            SendNow();
        else if (!CanPay)
            GameMsgCore.Show_Msg_CurrenyInsufficient(Price.Currency);
    }
}

/// <summary>The lists on the left side of the smithy.</summary>
public enum eSmithList
{
    None,
    Equipment,
    MaterialEnchant,
    Gem,
    Collection,
    EnchantMagic_Costume,
    EnchantMagic_Material,
}

public partial interface IScreen
{
    /// <summary>Whether work on a piece that will be gone one day is worth it. Of one that lasts nothing is asked.</summary>
    void AskForWhatRunsOut(eItemChangeType change, ITEM_INFO piece, Action yes);
}
