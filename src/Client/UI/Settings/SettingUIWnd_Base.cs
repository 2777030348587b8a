/*
 * Turns a tab's list of row descriptions into rows on the screen. Each Refresh lets the derived
 * tab fill mElementInfoList through SetElementData, then compares its keys with the rows in
 * mElementList. Equal keys only give the existing rows their new descriptions; otherwise
 * SetElementItems builds all rows anew. The SetInfo methods are the building blocks for
 * SetElementData: each appends one description with its current value and the callback or data its
 * kind needs.
 */
namespace Vandor.Client;

/// <summary>Base class of the settings' tabs. The rows are created from their descriptions and refreshed each time the tab opens.</summary>
public abstract class SettingUIWnd_Base : Component
{
    /// <summary>
    /// Shared by all tabs, so that two grouped radio rows don't get the same number. It rises with
    /// each Refresh too, because the descriptions are made again.
    /// </summary>
    static int _ToggleGroup = 50;

    static void ResetStatics() => _ToggleGroup = 50;

    protected readonly List<SettingUIElement_Info> mElementInfoList = [];
    /// <summary>
    /// The rows on the screen, in the order of their descriptions. Refresh pairs the two lists by
    /// position, which is valid only after their keys have proved equal.
    /// </summary>
    readonly List<SettingUIElement> mElementList = [];
    Table mContainer;
    ScrollView mScrollView;

    public ScrollView ScrollView => mScrollView;

    protected override void OnCreated()
    {
        // Both are found by name below the owner, so renaming "ScrollView" or "UITable" in the
        // scene breaks the tab.
        mScrollView = GUtilCore.GetChild<ScrollView>(Owner, "ScrollView");
        mContainer = GUtilCore.GetChild<Table>(Owner, "ScrollView/UITable");
    }

    protected override void OnEnabled()
    {
        // Rows must be up to date before the scroll position is reset, since their number may have
        // changed.
        Refresh();
        mScrollView.ResetPosition();
    }

    /// <summary>Adds the descriptions of all rows in their order.</summary>
    protected abstract void SetElementData();

    public void Refresh()
    {
        // SetElementData only appends, so without this each Refresh would double the list.
        mElementInfoList.Clear();
        SetElementData();
        // Null entries must go before the comparison, which reads _keyName of each one.
        mElementInfoList.RemoveAll(static info => info == null);
        // Create the rows again if the list has changed; some depend on the account.
        if (!mElementInfoList.Select(info => info._keyName).SequenceEqual(mElementList.Select(row => row._Info._keyName)))
            SetElementItems();
        else
            for (var i = 0; i < mElementList.Count; i++)
                mElementList[i].SetInfo(mElementInfoList[i]);
    }

    /// <summary>
    /// Replaces all rows, and so also returns the view to its start position. Refresh avoids this
    /// while the keys stay the same, so a changed value doesn't move the list under the player.
    /// </summary>
    void SetElementItems()
    {
        foreach (var row in mElementList)
            GUtilCore.SafeDestroy(row.Owner);
        mElementList.Clear();
        foreach (var info in mElementInfoList)
        {
            // The row's type names its prefab, as in "Element_Slider", so each type in use needs a
            // prefab of that name. The chat filter has a prefab of its own, whatever its type.
            var name = "Element_" + (info._keyName == SettingUIOptions.UI_CHATTING_FILTER ? "ChatFilter" : info._type.ToString());
            var row = GUtilCore.NewPrefabGameObj(Resources.Load<SceneObject>("ingameui", name), mContainer.Owner, info._keyName);
            if (row == null)
            {
                // The other rows still appear. As this one is missing from mElementList, the keys
                // differ at the next Refresh and the rows are built again.
                GLog.LogError($"prefabLoadPath : {name} is not load.");
                continue;
            }
            row.SetActive(true);
            mElementList.Add(row.Get<SettingUIElement>());
            mElementList[^1].SetInfo(info);
        }
        // Done once after the loop, when all rows are there to be laid out; the scroll position
        // depends on that layout.
        mContainer.Reposition();
        mScrollView.ResetPosition();
    }

    /// <summary>
    /// Gives null if the tab has no row with this key at the moment. Don't hold on to the result,
    /// as a rebuild destroys the rows.
    /// </summary>
    public SettingUIElement GetElementItemSlot(string keyName) => mElementList.Find(row => row._Info._keyName == keyName);

    /// <summary>
    /// Also null when the row exists but is of another kind.
    /// </summary>
    public T GetElementItemSlot<T>(string keyName)
        where T : SettingUIElement => GetElementItemSlot(keyName) as T;

    // ---- Kinds of rows

    static SettingUIElement_Info Info(string key, SettingUIElement_Info.eElementType type) =>
        new()
        {
            _type = type,
            _keyName = key,
            _tableData = SettingUIOptions.GetSettingData(key),
        };

    protected void SetInfo_Title(string key) => mElementInfoList.Add(Info(key, SettingUIElement_Info.eElementType.Title));

    /// <summary>Adds a switch, a slider or a list of choices, depending on the option's type. When <paramref name="changed"/> is called,
    /// the option has its new value.</summary>
    protected SettingUIElement_Info SetInfo_Option(string key, Action changed = null)
    {
        var option = SettingUIOptions.Find(key);
        void Change(object value)
        {
            // Neither this nor SetValue writes to Preferences; SaveOptionInfo does that when the
            // window closes.
            option.Set(value);
            SettingUIOptions.SetValue(key, value);
            changed?.Invoke();
        }
        // Switches must be tested first: their value is a number as well, 1 or 0, and would
        // otherwise end up as a radio row. A text option can't be used here, because the last
        // branch casts to int.
        if (option.IsSwitch)
            SetInfo_Toggle(key, option.Get() is > 0, isOn => Change(isOn ? 1 : 0));
        else if (option.Get() is float share)
            SetInfo_Slider(key, option.Steps, share, value => Change(value));
        else
            SetInfo_RadioBtn(key, (int)option.Get(), value => Change(value));
        // Each branch appends exactly one description, so the last entry is the new one. The
        // caller can still add to it before the row is made.
        return mElementInfoList[^1];
    }

    protected void SetInfo_RadioBtn(string key, int active, Action<int> changed, bool isGroup = true)
    {
        // The number of texts picks the row type: three texts give ThreeRadioBtn. Anything outside
        // two to five gives None, so a longer list needs a new type and prefab.
        var texts = GetTextList_FromTable(GameUtil.GetNumberSettingEnumDefine(key));
        var info = Info(
            key,
            texts.Count switch
            {
                2 => SettingUIElement_Info.eElementType.TwoRadioBtn,
                3 => SettingUIElement_Info.eElementType.ThreeRadioBtn,
                4 => SettingUIElement_Info.eElementType.FourRadioBtn,
                5 => SettingUIElement_Info.eElementType.FiveRadioBtn,
                _ => SettingUIElement_Info.eElementType.None,
            }
        );
        (info._toggleBtnTxtList, info._toggleActiveNum, info._setRadioBtnValue) = (texts, active, changed);
        // The first group gets 50, the next 51. Rows whose buttons don't form a group all get 0.
        info._toggleGroup = isGroup ? _ToggleGroup++ : 0;
        mElementInfoList.Add(info);
    }

    /// <summary>
    /// An index without choices gives an empty list instead of null, so the caller can count it.
    /// </summary>
    static List<string> GetTextList_FromTable(int index) =>
        [.. (GExcelTableMgr.SettingEnumDefineTable.GetDataListById(index) ?? []).Select(row => GetLanguageText(row.Name))];

    void SetInfo_Slider(string key, int divideUnit, float value, Action<float> changed)
    {
        var info = Info(key, SettingUIElement_Info.eElementType.Slider);
        (info._sliderDivideUnit, info._sliderValue, info._setSliderValue) = (divideUnit, value, changed);
        mElementInfoList.Add(info);
    }

    protected void SetInfo_Toggle(string key, bool isOn, Action<bool> changed)
    {
        var info = Info(key, SettingUIElement_Info.eElementType.Toggle);
        (info._isToggleOn, info._setToggleBtnValue) = (isOn, changed);
        mElementInfoList.Add(info);
    }

    protected void SetInfo_BattleSkill(string key, List<bool> skills, Action<int, bool> changed)
    {
        var info = Info(key, SettingUIElement_Info.eElementType.BattleSkill);
        (info._battleSkillList, info._setBattleSkillBtnValue) = (skills, changed);
        mElementInfoList.Add(info);
    }

    /// <summary>Adds a row with a button; <paramref name="caption"/> is a text key.</summary>
    protected void SetInfo_OneBtn(string key, string caption, Action tapped, string whyNot = null)
    {
        // The caption is translated here, but whyNot is taken as it comes and must already be
        // translated.
        var info = Info(key, SettingUIElement_Info.eElementType.OneBtn);
        (info._oneBtnName, info._setOneBtnCallback, info._whyNot) = (GetLanguageText(caption), tapped, whyNot);
        mElementInfoList.Add(info);
    }

    protected void SetInfo_DropDownMenu(string key, List<string> entries, int current, Action<int> changed)
    {
        var info = Info(key, SettingUIElement_Info.eElementType.DropDown);
        (info._dropDownList, info._curDropDownIndex, info._setCompleteDropDown) = (entries, current, changed);
        mElementInfoList.Add(info);
    }

    protected void SetInfo_AccountRegister(string key, SERVICE_PROVIDER provider)
    {
        // Here _isToggleOn means that the provider is linked. It is read anew on each Refresh, so
        // a new link shows after the next one.
        var info = Info(key, SettingUIElement_Info.eElementType.Account);
        (info._socialType, info._isToggleOn) = (provider, LinkData.IsLinked(provider));
        mElementInfoList.Add(info);
    }

    protected void SetInfo_Line(string key, string text)
    {
        // Any plain text travels in _versionInfo, the account id as well as the version.
        var info = Info(key, SettingUIElement_Info.eElementType.GameGrade_01);
        info._versionInfo = text;
        mElementInfoList.Add(info);
    }

    protected void SetInfo_ShortkeyRightSlot(TData_UICategory unit, Action<SettingUIElement_Info> registered)
    {
        // The key is the category's name, not an option key, so _tableData is null unless the
        // settings table has a row of that name.
        var info = Info(unit.Name, SettingUIElement_Info.eElementType.Shortkey);
        (info._shortKeyData, info._setCompleteRegisterKey) = (unit, registered);
        mElementInfoList.Add(info);
    }
}
