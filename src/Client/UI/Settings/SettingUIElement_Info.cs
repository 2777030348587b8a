namespace Vandor.Client;

/// <summary>Description of a row of the settings: its kind, its value and its callbacks. It belongs to the tab; the row only displays
/// it.</summary>
public sealed class SettingUIElement_Info
{
    public enum eElementType
    {
        None,
        Title,
        Toggle,
        Slider,
        Shortkey,
        OneBtn,
        GameGrade_00,
        GameGrade_01,
        Account,
        BattleSkill,
        DropDown,
        TwoRadioBtn,
        ThreeRadioBtn,
        FourRadioBtn,
        FiveRadioBtn,
    }

    public eElementType _type;
    public TData_Setting _tableData;
    public string _keyName = "";

    public float _sliderValue;
    public int _sliderDivideUnit = 100;

    /// <summary>Text for a slider's value; a percentage by default.</summary>
    public Func<float, string> _sliderText = static value => $"{(int)(value * 100 + 0.001f)}%";
    public Action<float> _setSliderValue;

    public int _toggleGroup;
    public List<string> _toggleBtnTxtList;
    public int _toggleActiveNum;
    public Action<int> _setRadioBtnValue;

    public bool _isToggleOn;
    public Action<bool> _setToggleBtnValue;

    public List<bool> _battleSkillList;
    public Action<int, bool> _setBattleSkillBtnValue;

    public string _oneBtnName = "";
    public Action _setOneBtnCallback;

    /// <summary>Why the button is disabled; null if it is enabled.</summary>
    public string _whyNot;

    public List<string> _dropDownList;
    public int _curDropDownIndex;
    public Action<int> _setCompleteDropDown;

    public SERVICE_PROVIDER _socialType;
    public string _versionInfo = "";

    public TData_UICategory _shortKeyData;
    public Action<SettingUIElement_Info> _setCompleteRegisterKey;
}
