#nullable enable
namespace Vandor.Client;

/// <summary>Choice that a smithy operation offers: an option, a free slot for magic, a socket, or the new item for an antique.</summary>
/// <param name="Id">Id that is sent to the server.</param>
public sealed record SmithChoice(int Id, string Name, string Value = "", bool IsOpen = true)
{
    /// <summary>Id of an item whose icon is shown, and the colour of its socket.</summary>
    public int Item { get; init; }
    public GEM_TYPE Socket { get; init; }
    public bool Matches { get; init; }
}

/// <summary>Base of the smithy operations, without widgets: which items are listed, the price, the result, and the request to the server.
/// The window and the popups show all operations in the same way. The server checks everything again.</summary>
public abstract class SmithWork
{
    long _piece,
        _material;

    public abstract eBlacksmithTabType2 Kind { get; }

    /// <summary>Type of this change for the warning about equipment with a limited duration. None if the operation accepts only permanent
    /// items.</summary>
    protected virtual eItemChangeType Change => eItemChangeType.None;

    /// <summary>Lists from which the player chooses the item and the material.</summary>
    public virtual eSmithList[] Lists => [eSmithList.Equipment];

    public ITEM_INFO? Piece => ConstItem.GetItemInfoBySN(_piece);
    public ITEM_INFO? Material => ConstItem.GetItemInfoBySN(_material);
    public TData_Item? Row => Piece == null ? null : ConstItem.GetItemData(Piece);
    public TData_ItemEquipment? Gear => Piece == null ? null : GExcelTableMgr.ItemEquipmentTable.TryGetData(Piece.item_id);

    /// <summary>Number of times to do the operation in one request, and the maximum; 0 if it can't be chosen.</summary>
    public int Count { get; private set; } = 1;
    public virtual int Most => 0;

    /// <summary>Id of the chosen entry of <see cref="Choices"/>, or -1.</summary>
    public int Choice { get; private set; } = -1;
    public virtual List<SmithChoice> Choices => [];

    // ---- Selection

    protected abstract bool IsListed(ITEM_INFO item, TData_Item row, eSmithList list);

    /// <summary>Whether items that my hero can't use are listed as well.</summary>
    protected virtual bool IsForOthersToo => false;

    /// <summary>Whether an item from the bag belongs into one of the lists.</summary>
    public bool Suits(ITEM_INFO item, eSmithList list) =>
        ConstItem.GetItemData(item) is { } row && (IsForOthersToo || ConstItem.CheckItemRequirement(row)) && IsListed(item, row, list);

    public virtual void Clear() => (_piece, _material, Count, Choice) = (0, 0, 1, -1);

    /// <summary>Selects the clicked item, and returns the list for the next selection.</summary>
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

    /// <summary>Maximum count that the player can pay, but at least 1.</summary>
    public int MostPaid
    {
        get
        {
            // The price isn't proportional to the count, so try each count.
            var chosen = Count;
            for (SetCount(Most); Count > 1 && !CanPay; )
                SetCount(Count - 1);
            var most = Count;
            SetCount(chosen);
            return most;
        }
    }

    public virtual void Choose(int id) => Choice = id;

    /// <summary>Removes selected items that are gone or no longer suitable. A material that was chosen first stays selected.</summary>
    public virtual void Refresh()
    {
        if (_piece != 0 && (Piece is not { } piece || !Suits(piece, Lists[0])))
            Clear();
        if (Material == null)
            _material = 0;
        SetCount(Count);
    }

    /// <summary>Prepares the next try: count 1, and for rerolls the new option is selected. Must be called before the answer is applied to
    /// the bag.</summary>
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

    // ---- Price

    /// <summary>Currency and amount.</summary>
    public virtual (int Currency, long Cost) Price => (ConstItem.Gold, 0);

    /// <summary>Materials and the amount of each.</summary>
    public virtual IReadOnlyList<(int Item, int Needed)> Materials => [];

    /// <summary>Whether everything necessary is selected.</summary>
    protected virtual bool IsChosen => Piece != null;

    /// <summary>Amount of a material that can be used for this operation.</summary>
    public virtual long Owned(int itemId) => ConstItem.GetItemAmount(itemId, true, true, true, 0);

    public bool HasMaterials => Materials.All(need => Owned(need.Item) >= need.Needed);

    public bool CanPay => ConstUtil.GetCurrency(Price.Currency, false) >= Price.Cost;

    /// <summary>Reason why the selected items can't be used for this operation, or null.</summary>
    protected virtual string? Hindrance =>
        Piece is { } piece && ConstItem.isExpiryItem(piece) ? GetLanguageText("UI_DurationItem_Expired") : null;

    /// <summary>Whether the button is enabled. Money is checked only when it is clicked.</summary>
    public virtual bool IsReady => IsChosen && Hindrance == null && HasMaterials;

    /// <summary>Reason why the button is disabled, or null.</summary>
    public string? WhyNot => IsReady ? null : Hindrance ?? GetLanguageText(HasMaterials ? Lacking ?? Unchosen : "UI_Smithy_NoMaterials");

    /// <summary>Text key for what is still missing: an item from the list, or one of the choices beside it.</summary>
    string Unchosen =>
        Piece != null && (Lists.Length == 1 || Material != null) && Choices.Count > 0 ? "UI_Smithy_ChooseLine" : "UI_Smithy_ChooseFirst";

    /// <summary>Text key if the bag has no suitable material; null if it has, or if the operation needs none to be chosen.</summary>
    string? Lacking =>
        Lists[^1] is var list
        && list is eSmithList.MaterialEnchant or eSmithList.EnchantMagic_Material or eSmithList.Gem
        && !ConstItem.GetCurrentItemList().Exists(item => Suits(item, list))
            ? $"UI_Smith_None_{Kind}"
            : null;

    /// <summary>Text for an empty list.</summary>
    public string TextOfEmpty(eSmithList list) => GetLanguageText(list == Lists[^1] && Lacking is { } lacking ? lacking : "UI_Smith_None");

    // ---- Result

    /// <summary>Preview of the item after the operation, or null if unknown.</summary>
    public virtual ITEM_INFO? Result => null;

    /// <summary>Chances, warnings and other notes that the player should read first.</summary>
    public virtual string Note => "";

    /// <summary>Help text while nothing is selected.</summary>
    public virtual string Help => $"UI_Smith_Help_{Kind}";

    protected static ITEM_INFO Copy(ITEM_INFO item, int levels = 0, int enchants = 0)
    {
        var copy = new ITEM_INFO();
        ConstItem.CopyItem(copy, item);
        copy.equipment_level += levels;
        copy.enchant_level += enchants;
        return copy;
    }

    /// <summary>Main stat and its change. For weapons, minimum and maximum may change by different amounts.</summary>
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

    /// <summary>Text with a reason why the operation can't begin. It uses the lighter red, because long texts are hard to read in the
    /// darker one.</summary>
    protected static string Obstacle(string text) => $"{BBC_COLOR_LIGHTRED}{text}[-]";

    /// <summary>Reason why my hero couldn't use the result, or null. The server then refuses the operation.</summary>
    protected static string? WhyUnfit(int result) => ConstItem.GetItemData(result) is { } row ? ConstItem.WhyUnfit(row) : null;

    // ---- Execution

    /// <summary>Called when the request is sent, after the player has confirmed all questions and can pay.</summary>
    public Action? Sent;

    protected abstract void Send();

    protected virtual void Analyse(int item, int amount) { }

    /// <summary>Asks the necessary questions, then sends the request.</summary>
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
        // The state may have changed while the question was open.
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

    /// <summary>Last operation that was requested, so that the result popup can offer to repeat it.</summary>
    public static SmithWork? Last { get; private set; }

    static void ForgetHero() => Last = null;

    /// <summary>Whether the result popup offers to repeat the operation.</summary>
    public virtual bool Repeats => false;
    public virtual string RepeatText => "";

    /// <summary>Text of the button before the first try.</summary>
    public virtual string Caption => GetLanguageText($"UI_Smith_{Kind}");

    /// <summary>Chance of success of the next try, for operations that can fail.</summary>
    public virtual string ChanceText => "";

    /// <summary>Consequences of a failure, besides the price.</summary>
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

/// <summary>Item lists on the left side of the smithy window.</summary>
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
    /// <summary>Asks for confirmation if the equipment has a limited duration; otherwise calls yes at once.</summary>
    void AskForWhatRunsOut(eItemChangeType change, ITEM_INFO piece, Action yes);
}
