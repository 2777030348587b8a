/*
 * Lets the player fill numbered slots on the left with menus from the rows on the right. A click
 * on a slot sets mCurRegisterKey, and a click on a row puts its menu there through
 * Callback_CompleteRegisterKey. The list _chosen holds the menus without gaps, so its index is the
 * slot's index. Every change ends in SaveShortKeyInfo, which stores all slots, redraws the tab and
 * refreshes the shortcuts on the main screen. Slots report numbers from 1, while lists and stored
 * keys count from 0.
 */
namespace Vandor.Client;

/// <summary>Settings tab for up to six menus with a button on the main screen. If one is removed, the others move up.</summary>
public sealed class SettingUIWnd_ShortKey : SettingUIWnd_Base
{
    /// <summary>
    /// The layout needs this many buttons, btn_shortKey_01 to btn_shortKey_06. Stored keys run from
    /// 00 to 05 instead.
    /// </summary>
    const int COUNT_MAX_SHORTKEY = 6;
    static readonly HashSet<string> Unlisted = ["UICategory_Shop", "UICategory_PetRace"];

    readonly List<SettingUIShortKeySlot> mRegisterKeyList = [];
    List<TData_UICategory> _chosen = [];
    /// <summary>
    /// Index, from 0, of the highlighted slot. It may lie beyond the end of _chosen.
    /// </summary>
    int mCurRegisterKey;

    static List<TData_UICategory> Units => [.. GExcelTableMgr.UICategoryTable.arrayData.Where(row => !Unlisted.Contains(row.Name))];

    public static void Open()
    {
        // Inactive children are searched too, since the window is normally hidden until it is
        // opened here.
        var wnd = SettingUIWnd.instance.GetInChildren<SettingUIWnd_ShortKey>(inactive: true);
        if (wnd != null)
            PopupUIMgr.instance.OpenPopup(wnd.Owner);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        for (var number = 1; number <= COUNT_MAX_SHORTKEY; number++)
        {
            var slot = GUtilCore.GetChild<SettingUIShortKeySlot>(Owner, "LEFT/btn_ShortKeyList/btn_shortKey_0" + number);
            slot.Create_UI(number);
            slot._OnClickRegister = chosen => Highlight(chosen - 1);
            slot._OnClickDelete = DeleteRegisterKey;
            mRegisterKeyList.Add(slot);
        }
    }

    protected override void OnEnabled()
    {
        // The choice has to be loaded before the redraw, which compares it with the rows and
        // therefore comes last.
        LoadShortKeyInfo();
        base.OnEnabled();
        RefreshShorKeySlot();
    }

    protected override void SetElementData()
    {
        foreach (var unit in Units)
            SetInfo_ShortkeyRightSlot(unit, Callback_CompleteRegisterKey);
    }

    /// <summary>Loads the chosen menus; skips duplicates and menus that don't exist.</summary>
    void LoadShortKeyInfo() =>
        _chosen = [
            .. Enumerable
                .Range(0, COUNT_MAX_SHORTKEY)
                .Select(i => SettingUIOptions.GetData(KeyOf(i)) as string)
                .Distinct()
                .Select(name => Units.Find(unit => unit.Name == name))
                .Where(unit => unit != null),
        ];

    /// <summary>
    /// The slot counts from 0, so the first menu is stored under "set_shortkey_slot_00".
    /// </summary>
    static string KeyOf(int slot) => "set_shortkey_slot_0" + slot;

    void RefreshShorKeySlot()
    {
        // With two menus chosen, slots 0 and 1 show them, slot 2 is marked as the next to fill and
        // slots 3 to 5 are plain empty.
        for (var i = 0; i < mRegisterKeyList.Count; i++)
            if (i < _chosen.Count)
                mRegisterKeyList[i].SetKeySlot(_chosen[i]);
            else
                mRegisterKeyList[i].DeleteKeySlot(isNext: i == _chosen.Count);
        for (var i = 0; i < mElementInfoList.Count; i++)
        {
            var unit = mElementInfoList[i]._shortKeyData;
            // Compare references, because Equals of table rows only compares their first key.
            var slot = _chosen.FindIndex(chosen => ReferenceEquals(chosen, unit));
            GetElementItemSlot<SettingUIElement_ShortKey>(unit.Name)
                .SetKeyName_ShortKeySlot(slot < 0 ? "" : $"{GetLanguageText("SettingCategoryType_HotKey")}{slot + 1}");
        }
        // Moves on to the first empty slot, so that several menus can be added in a row. When all
        // six are taken, the highlight stays where it was.
        Highlight(_chosen.Count < COUNT_MAX_SHORTKEY ? _chosen.Count : mCurRegisterKey);
    }

    void Highlight(int slot)
    {
        mCurRegisterKey = slot;
        for (var i = 0; i < mRegisterKeyList.Count; i++)
            mRegisterKeyList[i].SetKeySlotActive(i == slot);
    }

    void Callback_CompleteRegisterKey(SettingUIElement_Info info)
    {
        if (_chosen.Exists(chosen => ReferenceEquals(chosen, info._shortKeyData)))
            return;
        // A taken slot is overwritten, and an empty one means adding at the end. With three menus
        // chosen, index 1 replaces the second menu, but index 5 adds a fourth, which lands in slot
        // 3, so no gap can arise.
        if (mCurRegisterKey < _chosen.Count)
            _chosen[mCurRegisterKey] = info._shortKeyData;
        else if (_chosen.Count < COUNT_MAX_SHORTKEY)
            _chosen.Add(info._shortKeyData);
        SaveShortKeyInfo();
    }

    void DeleteRegisterKey(int number)
    {
        // Numbers start at 1, so with two menus chosen, 3 and above are empty slots with nothing
        // to delete.
        if (number > _chosen.Count)
            return;
        _chosen.RemoveAt(number - 1);
        SaveShortKeyInfo();
        // The next menu has moved up, so ignore the second click of a double click.
        TouchArea.ShowAnew(mRegisterKeyList[number - 1].Owner);
    }

    void SaveShortKeyInfo()
    {
        // Writes all six keys, including the empty ones. After a deletion the menus have moved up,
        // and the last one would otherwise remain stored in its old slot as well.
        for (var i = 0; i < COUNT_MAX_SHORTKEY; i++)
            SettingUIOptions.SetData(KeyOf(i), i < _chosen.Count ? _chosen[i].Name : "");
        RefreshShorKeySlot();
        foreach (var shown in SceneObject.FindLoaded<MainUI_Shortcuts>())
            shown.Refresh();
    }

    [Callable]
    public void OnClick_Close() => PopupUIMgr.instance.ClosePopup(Owner);
}

/// <summary>One of the numbered slots on the left.</summary>
public sealed class SettingUIShortKeySlot : Component
{
    const string SPR_NAME_ICON_NULL = "03_item_bg_01";

    /// <summary>
    /// Both receive the slot's number, counted from 1. They are called without a null check, so the
    /// owner assigns them right after Create_UI.
    /// </summary>
    public Action<int> _OnClickRegister,
        _OnClickDelete;
    int mSlotNum;

    public void Create_UI(int number)
    {
        mSlotNum = number;
        GUtil.SetUILabelText(Owner, "txt_keyNumber", number.ToString());
    }

    public void SetKeySlotActive(bool on) => GUtilCore.SetActive(Owner, "spr_active", on);

    public void SetKeySlot(TData_UICategory menu) => Show(menu.IconAtlas, menu.IconSprite, GetLanguageText(menu.Name), true, false);

    public void DeleteKeySlot(bool isNext) => Show("MainUI_Atlas2", SPR_NAME_ICON_NULL, "", false, isNext);

    /// <summary>
    /// A slot is in one of three states: registered, with icon and delete button; next to fill,
    /// with the start button; or empty, with neither.
    /// </summary>
    void Show(string atlas, string icon, string name, bool isRegistered, bool isNext)
    {
        GUtil.SetUISpriteAtlasSpr(Owner, "spr_Register_Icon", atlas, icon);
        GUtil.SetUILabelText(Owner, "txt_keyName", name);
        GUtilCore.SetActive(Owner, "spr_Register_Icon", isRegistered);
        GUtilCore.SetActive(Owner, "btn_shortKey_Delete", isRegistered);
        GUtilCore.SetActive(Owner, "btn_Register_Start", isNext);
    }

    [Callable]
    public void OnClickDeleteKey() => _OnClickDelete(mSlotNum);

    [Callable]
    public void OnClickRegisterKey() => _OnClickRegister(mSlotNum);
}

/// <summary>Row for a menu that can be chosen, once the hero has unlocked it.</summary>
public sealed class SettingUIElement_ShortKey : SettingUIElement
{
    /// <summary>
    /// Set by ShowValue and read by SetKeyName_ShortKeySlot, so ShowValue has to run first.
    /// </summary>
    bool _isOpen;

    protected override void ShowValue()
    {
        var menu = _Info._shortKeyData;
        _isOpen = GameUtil.IsOpenUI(menu.UnlockTargetUISubCategoryID);
        GUtil.SetUISpriteAtlasSpr(Owner, "spr_Icon", menu.IconAtlas, menu.IconSprite);
        GUtil.SetUILabelText(Owner, "txt_Registered_KeyTitle", GetLanguageText(menu.Name));
        SetKeyName_ShortKeySlot("");
    }

    public void SetKeyName_ShortKeySlot(string name)
    {
        // A locked menu ignores the name and shows the lock text in red. An unlocked one shows the
        // slot's name, or, if the name is empty, hides the label and offers the register button
        // instead.
        var label = GUtilCore.GetChild<Label>(Owner, "txt_Registered_KeyName");
        (label.Text, label.Color) = _isOpen ? (name, COLOR_WHITE) : (GetLanguageText("UI_Setting_Lock"), COLOR_RED);
        label.Owner.SetActive(!_isOpen || name.Length > 0);
        GUtilCore.SetActive(Owner, "btn_Register", _isOpen && name.Length == 0);
    }

    /// <summary>
    /// Passes the whole info, from which the tab takes the menu's table row.
    /// </summary>
    [Callable]
    public void OnClickRegisterKey() => _Info._setCompleteRegisterKey(_Info);
}

public enum eKeyslotType
{
    None,
    Key1,
}
