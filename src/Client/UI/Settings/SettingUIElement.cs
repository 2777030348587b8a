/*
 * Displays the rows of the settings, with a class for each kind of control, bound to a
 * SettingUIElement_Info that holds the value and the callbacks. OnCreated finds the common parts
 * and has Create_UI find the control; SetInfo then stores the description and has ShowValue
 * display it, so creation must come first. A player's change goes the other way: the handler
 * writes it to the description, then invokes the callback if there is one. Slider and drop-down
 * rows set their controls within ShowSilently, so that their handlers can tell code from the
 * player.
 */
namespace Vandor.Client;

/// <summary>Base class of the rows of the settings: a title, a help button and a control.</summary>
public abstract class SettingUIElement : Component
{
    Label mTxtTitle;
    SceneObject mBtnHelp;

    /// <summary>
    /// Null until SetInfo; the handlers read it without a check, so a row needs its description
    /// before the player can use it.
    /// </summary>
    public SettingUIElement_Info _Info { get; private set; }

    protected override void OnCreated()
    {
        // Title and help button are optional: a row without them leaves these fields null, and
        // SetInfo skips them.
        mTxtTitle = Owner.Find("txt_title_name").Is(out var title) ? title.Get<Label>() : null;
        mBtnHelp = Owner.Find("btn_help");
        // The lambda reads _Info at the tap, not now, when it is still unset; one listener thus
        // serves whichever description the row has by then.
        if (mBtnHelp != null)
            mBtnHelp.Get<Button>().Tapped.Add(() => SettingUIWnd.instance.ShowTooltip(_Info._keyName));
        Create_UI();
    }

    protected virtual void Create_UI() { }

    public void SetInfo(SettingUIElement_Info info)
    {
        // Must be stored before ShowValue, which takes the value from it.
        _Info = info;
        if (mTxtTitle != null)
            mTxtTitle.Text = GetLanguageText(info._keyName);
        // Without table data or a description there is nothing to explain, so the button is
        // hidden.
        if (mBtnHelp != null)
            mBtnHelp.SetActive(!string.IsNullOrEmpty(info._tableData?.Descriptions));
        ShowValue();
    }

    protected virtual void ShowValue() { }

    /// <summary>Whether code is setting the control's value; no callback must be called then.</summary>
    protected bool Showing { get; private set; }

    protected void ShowSilently(Action show)
    {
        // The former state is put back afterwards, not simply false, so a nested call doesn't end
        // the outer one's silence.
        var before = Showing;
        Showing = true;
        show();
        Showing = before;
    }
}

public sealed class SettingUIElement_Title : SettingUIElement;

public sealed class SettingUIElement_Toggle : SettingUIElement
{
    Toggle _toggle;

    protected override void Create_UI() => _toggle = GUtilCore.GetChild<Toggle>(Owner, "btn_toggle");

    protected override void ShowValue() => _toggle.Value = _Info._isToggleOn;

    [Callable]
    public void OnChangeToggleBtnValue() => SetToggleBtnValue(_toggle.Value);

    /// <summary>
    /// Serves the player's tap and calls from code alike. The callback runs even if the value is
    /// the same as before.
    /// </summary>
    public void SetToggleBtnValue(bool value)
    {
        _Info._isToggleOn = _toggle.Value = value;
        _Info._setToggleBtnValue?.Invoke(value);
    }
}

public sealed class SettingUIElement_Slider : SettingUIElement
{
    Slider _slider;
    Label _value;

    protected override void Create_UI()
    {
        _slider = GUtilCore.GetChild<Slider>(Owner, "slider");
        _value = GUtilCore.GetChild<Label>(Owner, "slider/txt_value");
    }

    protected override void ShowValue() =>
        ShowSilently(() =>
        {
            // The step size is set before the value. The text is made from the value read back
            // from the slider, so it agrees with the control.
            _slider.Get<UISliderDivideSteps>()._DivideUnit = _Info._sliderDivideUnit;
            _slider.Value = _Info._sliderValue;
            _value.Text = _Info._sliderText(_slider.Value);
        });

    [Callable]
    public void OnChangeSlider()
    {
        // Without this, merely displaying a row could write the value back and invoke the setter.
        if (Showing)
            return;
        _Info._sliderValue = _slider.Value;
        _value.Text = _Info._sliderText(_slider.Value);
        _Info._setSliderValue?.Invoke(_slider.Value);
    }
}

/// <summary>Row with two to five toggles. In a group only one can be on; without a group each is independent.</summary>
public class SettingUIElement_RadioBtn : SettingUIElement
{
    protected readonly List<Toggle> mToggleList = [];

    protected override void Create_UI()
    {
        // Looks for btn_toggle_00, btn_toggle_01 and so on until one is missing, so a gap in the
        // numbers ends the list.
        for (var i = 0; Owner.Find("btn_toggle_0" + i).Is(out var choice); i++)
        {
            // The lambda needs its own copy: a for loop has one i for all rounds, which would
            // equal the number of toggles by the time of an event.
            var (index, toggle) = (i, choice.Get<Toggle>());
            mToggleList.Add(toggle);
            toggle.Changed.Add(() => OnChangeRadioBtnValue(index));
        }
    }

    protected override void ShowValue()
    {
        for (var i = 0; i < mToggleList.Count; i++)
        {
            // A missing or empty text leaves the caption that the toggle already has.
            if (_Info._toggleBtnTxtList.ElementAtOrDefault(i) is { Length: > 0 } text)
                GUtil.SetUILabelText(mToggleList[i].Owner, "txt_title", text);
            mToggleList[i].Group = _Info._toggleGroup;
            // Group 0 stands for no group; there, all toggles may be off at once.
            mToggleList[i].CanBeNone = _Info._toggleGroup == 0;
        }
        SetToggleBtnInfo();
    }

    /// <summary>
    /// Overridden where the toggles' states come from several options instead of one active index.
    /// </summary>
    protected virtual void SetToggleBtnInfo() => SetToggleBtnInfo(_Info._toggleActiveNum);

    /// <summary>
    /// Switches on the toggle at this index and sets the others to off. An index outside the list,
    /// such as -1, matches none. The callback isn't invoked from here directly.
    /// </summary>
    public void SetToggleBtnInfo(int index)
    {
        _Info._toggleActiveNum = index;
        for (var i = 0; i < mToggleList.Count; i++)
            mToggleList[i].Value = i == index;
    }

    void OnChangeRadioBtnValue(int index)
    {
        // In a group, the toggle that is switched off raises the event, too.
        if (_Info._toggleGroup != 0 && !mToggleList[index].Value)
            return;
        // Without a group this is reached for switching on and off alike; the callback learns
        // which toggle was touched, not its new state.
        _Info._toggleActiveNum = index;
        _Info._setRadioBtnValue?.Invoke(index);
    }
}

/// <summary>Row with the chat channels to show; each toggle is independent.</summary>
public sealed class SettingUIElement_RadioBtnEach : SettingUIElement_RadioBtn
{
    /// <summary>
    /// The order is that of the row's toggles, from btn_toggle_00 for world to btn_toggle_04 for
    /// guild. It agrees with the places 0 to 4 that the options give these filters.
    /// </summary>
    static readonly string[] Filters =
    [
        SettingUIOptions.UI_CHATTING_FILTER_WORLD,
        SettingUIOptions.UI_CHATTING_FILTER_LOCAL,
        SettingUIOptions.UI_CHATTING_FILTER_WHISPER,
        SettingUIOptions.UI_CHATTING_FILTER_PARTY,
        SettingUIOptions.UI_CHATTING_FILTER_GUILD,
    ];

    protected override void SetToggleBtnInfo()
    {
        // The options keep a switch as 1 or 0, hence the test for more than 0. A toggle beyond the
        // five filters is off.
        for (var i = 0; i < mToggleList.Count; i++)
            mToggleList[i].Value = i < Filters.Length && SettingUIOptions.GetData(Filters[i]) is > 0;
    }
}

public sealed class SettingUIElement_DropDown : SettingUIElement
{
    DropDown _list;

    protected override void Create_UI() => _list = GUtilCore.GetChild<DropDown>(Owner, "btn_drop_down");

    protected override void ShowValue() =>
        ShowSilently(() =>
        {
            // The entries come before the index, which refers to them. A missing list is shown as
            // an empty one.
            _list.Items = _Info._dropDownList ?? [];
            _list.Index = _Info._curDropDownIndex;
        });

    /// <summary>Replaces the entries and marks one of them, without calling back.</summary>
    public void SetEntries(List<string> entries, int index)
    {
        (_Info._dropDownList, _Info._curDropDownIndex) = (entries, index);
        ShowValue();
    }

    /// <summary>Chooses an entry because another option requires it. The callback is called even if the entry was chosen before.</summary>
    public void SetDropDownValue(int index)
    {
        if (_list.Items.Count == 0)
            return;
        // Set silently and then passed to Choose by hand: the handler ignores the control's event,
        // so the callback runs once, whether or not the entry is new.
        ShowSilently(() => _list.Index = index);
        Choose(index);
    }

    [Callable]
    public void OnChangeDropDownValue()
    {
        // Passes over changes made by code, a list without a choice (index below 0) and the entry
        // that is chosen already.
        if (!Showing && _list.Index >= 0 && _list.Index != _Info._curDropDownIndex)
            Choose(_list.Index);
    }

    void Choose(int index)
    {
        // Stored before the callback, so that a callback that reads the description or displays
        // the row again finds the new index.
        _Info._curDropDownIndex = index;
        GLog.Log($"DropDown value : {_list.Value}, index : {index}");
        _Info._setCompleteDropDown?.Invoke(index);
    }
}

/// <summary>Row for choosing which skills auto play may use. The skill in the first slot isn't listed; the eight after it are.</summary>
public sealed class SettingUIElement_BattleSkill : SettingUIElement
{
    const int Count = 8;

    static SceneObject Slot(SceneObject row, int number) => row.Find("slot_list/slot_skill_0" + number);

    protected override void Create_UI()
    {
        for (var n = 1; n <= Count; n++)
        {
            // A copy for the lambda, since the loop's n goes on to 9.
            var number = n;
            GUtilCore.GetChild<Toggle>(Slot(Owner, n), "btn_toggle").Changed.Add(() => OnChangeBattleSkillBtnValue(number));
        }
    }

    protected override void ShowValue()
    {
        for (var n = 1; n <= Count; n++)
            GUtilCore.GetChild<Toggle>(Slot(Owner, n), "btn_toggle").Value = _Info._battleSkillList[n - 1];
        RefreshSkillSlotIcon();
    }

    void OnChangeBattleSkillBtnValue(int number)
    {
        // Flips the stored flag without reading the toggle, so two events in a row restore the old
        // value. The callback gets a number from 1 to 8, while the list is indexed from 0 to 7.
        _Info._battleSkillList[number - 1] = !_Info._battleSkillList[number - 1];
        _Info._setBattleSkillBtnValue?.Invoke(number, _Info._battleSkillList[number - 1]);
    }

    public void RefreshSkillSlotIcon()
    {
        var open = GetMyCharInfo()._myCharSpecificInfo._skillActiveLock;
        for (var n = 1; n <= Count; n++)
        {
            // Toggle n stands for skill slot n + 1. If open is 4, toggles 1 to 3 (slots 2 to 4)
            // are unlocked and toggles 4 to 8 show the lock.
            var (slot, row) = (n + 1, Slot(Owner, n));
            var skill =
                slot <= open && ConstSkill.GetRegistedSkillId(slot, ConstSkill.GetCurrentSkillGroupNo()) is > 0 and var id
                    ? GExcelTableMgr.SkillTable.TryGetData(id)
                    : null;
            // Three cases: a locked slot, an unlocked one without a skill, and one with a skill,
            // which shows that skill's icon. The toggle is offered in the last case alone.
            var (atlas, sprite) =
                slot > open ? ("MainUI_Atlas2", "00_btn_pad_skill_off")
                : skill == null ? ("MainUI_Atlas2", "03_item_bg_01")
                : (skill.IconAtlas, skill.IconSprite);
            GUtil.SetUISpriteAtlasSpr(row.Get<Sprite>(), atlas, sprite);
            GUtilCore.SetActive(row, "spr_lock", slot > open);
            GUtilCore.SetActive(row, "btn_toggle", skill != null);
        }
    }
}

public sealed class SettingUIElement_OneBtn : SettingUIElement
{
    protected override void ShowValue()
    {
        SetOneBtnName(_Info._oneBtnName);
        WhyNot.Set(GUtilCore.GetChild<Button>(Owner, "btn_one"), _Info._whyNot);
    }

    /// <summary>
    /// Also writes the text to the description, so the next ShowValue doesn't bring back the old
    /// one.
    /// </summary>
    public void SetOneBtnName(string text) => GUtil.SetUILabelText(Owner, "btn_one/txt_btn", _Info._oneBtnName = text);

    [Callable]
    public void OnClickOneBtn() => _Info._setOneBtnCallback?.Invoke();
}

/// <summary>Row that only shows a text: the account's id, or the client's version and platform.</summary>
public sealed class SettingUIElement_GameGrade : SettingUIElement
{
    static string Platform =>
        OperatingSystem.IsWindows() ? "Windows"
        : OperatingSystem.IsMacOS() ? "OSX"
        : "Unknown";

    protected override void ShowValue() =>
        GUtil.SetUILabelText(
            Owner,
            "font_GameVersion",
            _Info._keyName == SettingUIOptions.ACCOUNT_VERSION
                ? $"{Platform} v{GUtilCore.GetAppVersion()}\n{Globals.CreateTime}"
                : _Info._versionInfo
        );
}

/// <summary>Row for a sign-in provider, with a button to link it to the account. It can't be unlinked here.</summary>
public sealed class SettingUIElement_Account : SettingUIElement
{
    protected override void ShowValue() => SetToggleStatus();

    public void SetToggleStatus()
    {
        var linked = _Info._isToggleOn;
        GUtil.SetUISprite(Owner, "spr_social", Login_BaseUI.GetPlatformSprName(_Info._socialType));
        GUtilCore.GetChild<Widget>(Owner, "spr_social").Alpha = linked ? 1 : 0.5f;
        GUtil.SetUILabelText(Owner, "btn_toggle/txt_btn", GetLanguageText(linked ? "UI_LogIn_Linked" : "UI_LogIn_UnLinked"));
        var button = GUtilCore.GetChild<Button>(Owner, "btn_toggle");
        // Null for a linked provider, so its button isn't disabled, although a tap on it does
        // nothing. Otherwise a reason greys the text and disables the button.
        var missing = linked ? null : SocialConnect.WhyMissing(_Info._socialType);
        GUtil.SetUIButtonSprite(button, linked ? "btn_gold" : "btn");
        GUtilCore.GetChild<Label>(Owner, "btn_toggle/txt_btn").Color =
            linked ? Color.FromBytes(42, 28, 10, 255)
            : missing == null ? COLOR_WHITE
            : Color.FromBytes(120, 124, 132, 255);
        WhyNot.Set(button, missing);
    }

    [Callable]
    public void OnChangeToggleBtnValue()
    {
        if (_Info._isToggleOn)
            return;
        var provider = _Info._socialType;
        // Forgets an earlier attempt before a new one starts; Link stores the new data once the
        // sign-in has delivered it.
        LinkData.ClearLast();
        // This provider has its own window, so neither the wait display nor SocialConnect takes
        // part.
        if (provider == SERVICE_PROVIDER.TOLEN)
        {
            LoginUI.GetCreateUI("OfficialAccountUI");
            return;
        }
        PopupSendAsk.Show(true);
        SocialConnect.instance.Logout(provider, false);
        SocialConnect.instance.Login(provider, Link, static () => PopupSendAsk.Show(false));
    }

    static void Link(SERVICE_PROVIDER provider, string userId, string userToken)
    {
        // Stored before the request is sent, so that it is there by the time an answer can arrive.
        LinkData.SetLast(provider, userId, userToken);
        GLog.Log("Links " + provider);
        GamePacket.instance.SendReq_LinkProviderGame(
            new SERVICE_PROVIDER_INFO
            {
                service_provider = provider,
                service_id = userId,
                service_token = userToken,
            }
        );
        Unanswered.ShowWait();
    }
}

public enum eGameGradeSlotType
{
    None,
    Grade00,
    Grade01,
}
