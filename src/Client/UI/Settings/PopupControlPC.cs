/*
 * Lets the player rebind keys and choose a mouse control mode, in a popup with two tabs whose
 * panels are switched on and off. Choices stay in the panel, as keys in the list rows or as a mode
 * field, until Apply hands them to KeyboardShortCutManager; Cancel reads the manager's values
 * back. The wait for a key hangs on one field: a row's button sets it, the panel's update polls
 * the keys and binds or cancels, and closing the popup asks that panel first. Key hints on other
 * buttons join a static list while enabled, through which new bindings are redrawn.
 */
namespace Vandor.Client;

/// <summary>Popup for key bindings and for what mouse clicks do.</summary>
public sealed class PopupControlPC : BasePopup
{
    const string sprActiveTab = "common_btn_gray",
        sprInactiveTab = "btn_light_gray";

    public static PopupControlPC Instance { get; private set; }

    static void ResetStatics() => Instance = null;

    PC_Settings_ControlMode _controlMode;
    PC_Settings_ShortCut _shortCuts;
    Button _tabControlMode,
        _tabShortCut;
    /// <summary>
    /// 0 is the tab with the key bindings, 1 the one with the mouse modes. OnEnabled doesn't reset
    /// it, so the same instance opens again on the tab last used.
    /// </summary>
    int m_bSelectedTab;
    /// <summary>
    /// True from OnEnabled to OnDisabled, so TakesKeys holds for as long as the popup is enabled,
    /// not just during a wait for a key.
    /// </summary>
    bool m_bIsModify;

    public bool IsModify => m_bIsModify;
    public override bool TakesKeys => m_bIsModify || base.TakesKeys;

    public static void Open()
    {
        var popup = PopupUIWnd.TryGetPopupUI<PopupControlPC>(nameof(PopupControlPC));
        if (popup != null)
            PopupUIMgr.instance.OpenPopup(popup.Owner);
    }

    protected override void OnCreated()
    {
        Instance = this;
        _controlMode = GUtilCore.GetChild<PC_Settings_ControlMode>(Owner, "ControlModeSettings");
        _shortCuts = GUtilCore.GetChild<PC_Settings_ShortCut>(Owner, "ShortCutSettings");
        _tabControlMode = GUtilCore.GetChild<Button>(Owner, "ToggleTabs/ControlMode");
        _tabShortCut = GUtilCore.GetChild<Button>(Owner, "ToggleTabs/ShortCut");
    }

    protected override void OnEnabled()
    {
        isCreatedOrSet();
        m_bIsModify = true;
        ApplySelectedTab();
    }

    protected override void OnDisabled() => m_bIsModify = false;

    [Callable]
    public void OnClickTab_ControlMode()
    {
        m_bSelectedTab = 1;
        ApplySelectedTab();
    }

    [Callable]
    public void OnClickTab_ShortCut()
    {
        m_bSelectedTab = 0;
        ApplySelectedTab();
    }

    void ApplySelectedTab()
    {
        _tabShortCut.NormalSprite = m_bSelectedTab == 0 ? sprActiveTab : sprInactiveTab;
        _tabControlMode.NormalSprite = m_bSelectedTab == 1 ? sprActiveTab : sprInactiveTab;
        _shortCuts.Owner.SetActive(m_bSelectedTab == 0);
        _controlMode.Owner.SetActive(m_bSelectedTab == 1);
    }

    /// <summary>If the popup is waiting for a key, the back key only cancels that.</summary>
    public override bool CloseUI() => !_shortCuts.EndsWait();
}

/// <summary>Component that lists the key bindings. Changes take effect with the Apply button.</summary>
public sealed class PC_Settings_ShortCut : Component
{
    /// <summary>
    /// Action i belongs to row i of listUnits; InitUnitList relies on both having the same order
    /// and length.
    /// </summary>
    static readonly eShortcutType[] listScTypes = [.. KeyboardShortCutManager.Actions];

    readonly List<SettingUnit> listUnits = [];
    /// <summary>
    /// Row whose key is being chosen, or null. It is set through OnClickKeyChange alone, which
    /// keeps the message and the buttons in step with it.
    /// </summary>
    SettingUnit curWaitUnit;
    SceneObject _template,
        _waitMsg,
        _buttons;
    Grid _grid;
    Button _cancel,
        _apply;
    /// <summary>
    /// Take sets this even if the row gets the key that it had before; applying or refilling the
    /// list clears it.
    /// </summary>
    bool bIsChanged;

    /// <summary>Key or button that has cancelled the wait for a key, until it is released.</summary>
    Key _cancelledBy;

    static KeyboardShortCutManager Keys => KeyboardShortCutManager.instance;

    protected override void OnCreated()
    {
        _template = Owner.Find("ScrollView/UIGrid/SettingUnit");
        _grid = GUtilCore.GetChild<Grid>(Owner, "ScrollView/UIGrid");
        (_waitMsg, _buttons) = (Owner.Find("WaitMsg"), Owner.Find("Buttons"));
        (_cancel, _apply) = (GUtilCore.GetChild<Button>(Owner, "Buttons/BtnCancel"), GUtilCore.GetChild<Button>(Owner, "Buttons/BtnApply"));
    }

    // Keys that wait for the Apply button are still there after a look at the other tab, or when the popup opens again.
    protected override void OnEnabled()
    {
        if (!bIsChanged)
            InitUnitList();
    }

    /// <summary>
    /// Ends the wait, so that a key pressed after the panel comes back isn't bound by surprise.
    /// Keys not yet applied stay in the rows.
    /// </summary>
    protected override void OnDisabled() => OnClickKeyChange(null);

    /// <summary>
    /// Fills the rows from the manager's bindings, which discards keys not yet applied. The rows
    /// are created on the first call and reused after that.
    /// </summary>
    public void InitUnitList()
    {
        if (listUnits.Count == 0)
        {
            foreach (var type in listScTypes)
            {
                var row = GUtilCore.NewPrefabGameObj(_template, _grid.Owner, type.ToString()).GetOrAdd<SettingUnit>();
                row.parent = this;
                row.Owner.SetActive(true);
                listUnits.Add(row);
            }
            _grid.Reposition();
        }
        for (var i = 0; i < listUnits.Count; i++)
            listUnits[i].SetType(listScTypes[i], Keys.GetMappedKey(listScTypes[i]));
        bIsChanged = false;
        OnClickKeyChange(null);
        ApplyKeyChanged();
    }

    /// <summary>
    /// A row passes itself to start the wait, and null ends it. Apply and Cancel are hidden
    /// meanwhile, so neither can run with a half-made choice.
    /// </summary>
    public void OnClickKeyChange(SettingUnit unit)
    {
        curWaitUnit = unit;
        _waitMsg.SetActive(unit != null);
        _buttons.SetActive(unit == null);
    }

    /// <summary>Stops waiting for a key; true if the back key was used for that, so that it must not close the popup as well.</summary>
    public bool EndsWait()
    {
        // Either this method or OnUpdate may see the back key first. If OnUpdate did, the wait is
        // over already and _cancelledBy tells of it; otherwise curWaitUnit is still set.
        var mine = _cancelledBy != Key.None || curWaitUnit != null;
        _cancelledBy = Key.None;
        OnClickKeyChange(null);
        return mine;
    }

    protected override void OnUpdate()
    {
        // The key is remembered through the frame of its release, so a close request on press or
        // on release still counts as the same stroke.
        if (!Input.Held(_cancelledBy) && !Input.Up(_cancelledBy))
            _cancelledBy = Key.None;
        if (curWaitUnit == null)
            return;
        // The first key that went down and isn't fixed decides, so of two in one frame the lower
        // value wins. A fixed key is passed over and the wait goes on.
        for (var key = Key.None + 1; key < Key.Count; key++)
        {
            if (!Input.Down(key) || IsFixed(key))
                continue;
            // Escape and everything from Pad0 up cancel, keys below Mouse0 are bound, and the rest
            // just end the wait without a binding.
            if (key is Key.Escape or >= Key.Pad0)
                _cancelledBy = key;
            else if (key < Key.Mouse0)
                Take(key);
            // Comes after Take, which needs curWaitUnit to know the row.
            OnClickKeyChange(null);
            return;
        }
    }

    /// <summary>Whether the key always does the same, for chat, full screen or walking, and can't be chosen.</summary>
    static bool IsFixed(Key key) => key is Key.Return or Key.KeypadEnter or Key.F11 or Key.Up or Key.Down or Key.Left or Key.Right;

    // Binds the key. Another action that used it loses its key.
    void Take(Key key)
    {
        // If one row has F and another waits, pressing F leaves the first with None and gives F to
        // the second. The waiting row is left out, so pressing its own key again reports no loss.
        foreach (var unit in listUnits)
            if (unit != curWaitUnit && unit.Key == key)
            {
                unit.SetType(unit.Type, Key.None);
                GameMsgCore.instance.Show_GameMsgNotice(StringFormatKey("UI_Control_Lost", unit.strFunc.Text));
            }
        curWaitUnit.SetType(curWaitUnit.Type, key);
        bIsChanged = true;
        ApplyKeyChanged();
    }

    void ApplyKeyChanged() => Offer(_cancel, _apply, bIsChanged);

    /// <summary>Enables the buttons to cancel and apply if there are changes.</summary>
    public static void Offer(Button cancel, Button apply, bool isChanged)
    {
        foreach (var button in (ReadOnlySpan<Button>)[cancel, apply])
            WhyNot.Set(button, isChanged, "UI_Why_Unchanged");
    }

    [Callable]
    public void OnClick_Apply()
    {
        if (!bIsChanged)
            return;
        // Rows are written whether changed or not, so an action that lost its key to another is
        // updated in the manager, too.
        foreach (var unit in listUnits)
            Keys.ChangeShortcutKey(unit.Type, unit.Key);
        Keys.ForceApplyKeyChange();
        bIsChanged = false;
        ApplyKeyChanged();
        PC_ShortCut.RefreshAllUI();
    }

    [Callable]
    public void OnClick_Cancel()
    {
        if (bIsChanged)
            InitUnitList();
    }

    [Callable]
    public void OnClick_Reset()
    {
        // Unlike a chosen key, the defaults reach the manager at once, without Apply. The list
        // must be refilled after that, since it copies the manager's keys.
        Keys.UseDefaultKeySetting();
        InitUnitList();
        PC_ShortCut.RefreshAllUI();
    }
}

/// <summary>List row for an action and its key.</summary>
public sealed class SettingUnit : Component
{
    public Label strFunc,
        strKey;
    internal PC_Settings_ShortCut parent;

    public eShortcutType Type { get; private set; }
    public Key Key { get; private set; }

    /// <summary>
    /// Changes the row alone; the manager learns of the key in OnClick_Apply.
    /// </summary>
    public void SetType(eShortcutType type, Key key)
    {
        (Type, Key) = (type, key);
        // The text key contains the enum member's name, so renaming a member requires renaming its
        // language entry.
        strFunc.Text = GetLanguageText("StringFuncShortCutType_" + type);
        strKey.Text = KeyboardShortCutManager.GetKeyName(key);
    }

    [Callable]
    public void OnClickButton() => parent.OnClickKeyChange(this);
}

/// <summary>Component for choosing whether mouse clicks attack.</summary>
public sealed class PC_Settings_ControlMode : Component
{
    SceneObject _normal,
        _expert;
    Button _cancel,
        _apply;
    /// <summary>
    /// Mode shown as selected. It differs from the manager's mode just while there is something to
    /// apply, which is how the buttons are enabled.
    /// </summary>
    ePCControlType mControlType;

    static KeyboardShortCutManager Keys => KeyboardShortCutManager.instance;

    protected override void OnCreated()
    {
        (_normal, _expert) = (Owner.Find("NormalMode/Selected"), Owner.Find("ExpertMode/Selected"));
        (_cancel, _apply) = (GUtilCore.GetChild<Button>(Owner, "Buttons/BtnCancel"), GUtilCore.GetChild<Button>(Owner, "Buttons/BtnApply"));
        // Runs on creation and not on enabling, so a mode that is chosen but not applied survives
        // a look at the other tab.
        InitUI();
    }

    public void InitUI()
    {
        mControlType = Keys.PCControlType;
        ApplySelectedMode();
    }

    void ApplySelectedMode()
    {
        _normal.SetActive(mControlType == ePCControlType.Normal);
        _expert.SetActive(mControlType == ePCControlType.Expert);
        PC_Settings_ShortCut.Offer(_cancel, _apply, mControlType != Keys.PCControlType);
    }

    [Callable]
    public void OnClick_NormalMode()
    {
        mControlType = ePCControlType.Normal;
        ApplySelectedMode();
    }

    [Callable]
    public void OnClick_ExpertMode()
    {
        mControlType = ePCControlType.Expert;
        ApplySelectedMode();
    }

    [Callable]
    public void OnClick_Cancel() => InitUI();

    [Callable]
    public void OnClick_Apply()
    {
        Keys.PCControlType = mControlType;
        Keys.SavePcControlMode();
        // Reads back the mode just stored; chosen and stored are equal now, so the buttons are
        // disabled.
        InitUI();
    }
}

/// <summary>Component that shows the key of an action on the button that does the same.</summary>
public sealed class PC_ShortCut : Component
{
    static readonly List<PC_ShortCut> ListUI = [];

    static void ResetStatics() => ListUI.Clear();

    public eShortcutType scType;
    Label lblMyKey;
    /// <summary>
    /// The Keyboard.Letters string at the last redraw. OnUpdate compares references, not
    /// characters, which is cheap enough for each frame; a new string object causes a redraw.
    /// </summary>
    string _letters;

    public static void RefreshAllUI()
    {
        foreach (var hint in ListUI)
            hint.RefreshMyKey();
    }

    protected override void OnEnabled()
    {
        ListUI.Add(this);
        if (lblMyKey == null)
            lblMyKey = GUtilCore.GetChild<Label>(Owner, "mykey");
        RefreshMyKey();
    }

    protected override void OnDisabled() => ListUI.Remove(this);

    protected override void OnUpdate()
    {
        if (!ReferenceEquals(_letters, Keyboard.Letters))
            RefreshMyKey();
    }

    public void SetMyKey(eShortcutType type)
    {
        scType = type;
        RefreshMyKey();
    }

    public bool GetMyKey() => KeyboardShortCutManager.instance.GetKey(scType);

    public void RefreshMyKey()
    {
        // Noted before the early return; otherwise a hint without a label or an action would be
        // refreshed again on each update.
        _letters = Keyboard.Letters;
        if (lblMyKey == null || scType == eShortcutType.None)
            return;
        var keys = KeyboardShortCutManager.instance;
        // Blank without keyboard play or without a key, and then the label is hidden as well.
        // Otherwise a name like "Keypad5" becomes "K-5".
        lblMyKey.Text =
            !KeyboardShortCutManager.IsKeyboardPlay || keys.GetMappedKey(scType) == Key.None
                ? ""
                : keys.GetKeyString(scType).Replace("Keypad", "K-").ToUpperInvariant();
        lblMyKey.Owner.SetActive(lblMyKey.Text.Length > 0);
    }
}

public enum ePCControlType
{
    Normal,
    Expert,
}
