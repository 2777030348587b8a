#nullable enable
using System.Globalization;
using System.Reflection;

namespace Vandor.Client;

public static partial class SettingUIOptions
{
    const int _gameOptionVer = 6;
    const string DEFAULT_KEY_INVENTORY = "UICategory_Inventory";
    static readonly int[] LIMIT_FRAME_PER_SECONDS = [15, 24, 30, 60];

    /// <summary>Marks the field of an option.</summary>
    [AttributeUsage(AttributeTargets.Field)]
    sealed class OptionAttribute(string key) : LastingAttribute("Kept on the device. ResetStatics goes through them all.")
    {
        public string Key => key;

        /// <summary>Number of steps of the option's slider.</summary>
        public int Steps { get; init; } = 100;

        /// <summary>Table row that lists the defaults of several options, and the index of this one. Options without it have a row of their
        /// own.</summary>
        public string? DefaultIn { get; init; }
        public int Item { get; init; }

        /// <summary>False for options that the server stores.</summary>
        public bool IsKeptHere { get; init; } = true;
    }

    /// <summary>Option with access to its field. Switches have the values 1 and 0.</summary>
    public sealed class Option
    {
        readonly FieldInfo _field;
        readonly OptionAttribute? _about;

        public Option(FieldInfo field)
        {
            (_field, _about) = (field, field.GetCustomAttribute<OptionAttribute>());
            Start = Get()!;
        }

        public string Key => _about!.Key;
        public int Steps => _about!.Steps;
        public string? DefaultIn => _about!.DefaultIn;
        public int Item => _about!.Item;
        public bool IsKeptHere => _about!.IsKeptHere;
        public bool IsSwitch => _field.FieldType == typeof(bool);
        public object? Start { get; }

        public object? Get() => _field.GetValue(null) is var value && value is bool isOn ? (isOn ? 1 : 0) : value;

        public void Set(object value) => _field.SetValue(null, IsSwitch ? (int)value > 0 : value);

        public object Parse(string text) =>
            Start switch
            {
                int => int.TryParse(text, CultureInfo.InvariantCulture, out var number) ? number : Start,
                float => float.TryParse(text, CultureInfo.InvariantCulture, out var number) && float.IsFinite(number) ? number : Start,
                _ => text,
            };
    }

    [Lasting("What options there are.")]
    static Dictionary<string, Option>? _byKey;
    static Dictionary<string, Option> ByKey => _byKey ??= All.ToDictionary(option => option.Key);
    static readonly HashSet<string> _registered = [];
    static Dictionary<string, TData_Setting> mDefaultDataList = [];

    static void ResetStatics()
    {
        foreach (var option in All)
            option.Set(option.Start!);
        _registered.Clear();
        mDefaultDataList = [];
    }

    /// <summary>Loads the options at the start: first the defaults from the table, then the stored values, unless an older version of the
    /// options stored them.</summary>
    public static void LoadOptionInfo()
    {
        var isKept = Preferences.GetInt(GAMEOPTION_VERSION) == _gameOptionVer;
        _registered.Clear();
        mDefaultDataList = [];
        foreach (var row in GExcelTableMgr.SettingTable.arrayData)
            mDefaultDataList.TryAdd(row.Name, row);
        if (!isKept)
            _shortkeySlot_00 = DEFAULT_KEY_INVENTORY;
        foreach (var option in All)
        {
            if (Default(option) is not { } value)
                continue;
            _registered.Add(option.Key);
            if (isKept && Preferences.Has(option.Key))
                value = Allowed(option, option.Parse(Preferences.GetText(option.Key)), value);
            // Full screen was requested on the command line.
            if (option.Key == GRAPHIC_WINDOW && Runtime.Platform.FullScreen)
                value = FULL_SCREEN;
            SetValue(option.Key, value);
            option.Set(value);
        }
        // Until the player chooses a quality, it depends on the machine's speed.
        if (!isKept || !Preferences.Has(GRAPHIC_QUALITY))
            SetGraphicPreset((int)SonMgr.CheckDevicePerformance());
        // Save now, so that the values of the older version aren't loaded again after a crash.
        if (!isKept && Preferences.Has(GAMEOPTION_VERSION))
            SaveOptionInfo();
        Preferences.Set(GAMEOPTION_VERSION, _gameOptionVer);
        Preferences.Save();
    }

    /// <summary>The stored value, or the default if the stored one is no longer a valid choice.</summary>
    static object Allowed(Option option, object kept, object otherwise) =>
        kept switch
        {
            float share => Maths.Clamp01(share),
            int choice when GetSettingData(option.Key) is { } row && Choices(row.Index) is { Count: > 0 } choices => choices.Exists(known =>
                known.Index == choice
            )
                ? kept
                : otherwise,
            _ => kept,
        };

    static List<TData_SettingEnumDefine>? Choices(int option) => GExcelTableMgr.SettingEnumDefineTable.TryGetDataListById(option);

    /// <summary>Distance in metres at which auto play detects enemies, from the position of its slider.</summary>
    public static int GetDetectRange(float value) => Math.Clamp((int)(value * 10 + 10 + 0.001f), 10, 20);

    // If a list row has the wrong number of items, its options keep their initial values.
    static object? Default(Option option)
    {
        if (!option.IsKeptHere)
            return null;
        if (option.Start is string)
            return option.Get();
        if (option.Key == GRAPHIC_RESOLUTION)
            return ResolutionManager.instance.GetDefaultResolutionIndex_PC(ResolutionManager.UsualWidth);
        if (option.DefaultIn == null)
            return option.Parse(GetSettingDataDefaultValueNumber(option.Key));
        var items = GetSettingDataDefaultValue(option.DefaultIn).Split('|');
        return items.Length == All.Count(other => other.DefaultIn == option.DefaultIn) ? option.Parse(items[option.Item]) : null;
    }

    public static void SaveOptionInfo()
    {
        foreach (var option in All)
            if (_registered.Contains(option.Key))
                switch (option.Get())
                {
                    case int number:
                        Preferences.Set(option.Key, number);
                        break;
                    case float number:
                        Preferences.Set(option.Key, number);
                        break;
                    case string text:
                        Preferences.Set(option.Key, text);
                        break;
                }
        Preferences.Set(GAMEOPTION_VERSION, _gameOptionVer);
        Preferences.Save();
    }

    /// <summary>Applies an option that takes effect at once.</summary>
    public static void SetValue(string key, object value)
    {
        switch (key)
        {
            case GRAPHIC_QUALITY:
                ApplyQuality((int)value);
                break;
            case GRAPHIC_WINDOW:
                Runtime.Platform.FullScreen = (int)value == FULL_SCREEN;
                break;
            case GRAPHIC_LIMIT_PER_SECOND:
                Runtime.Platform.FrameLimit = LIMIT_FRAME_PER_SECONDS[Math.Clamp((int)value, 0, LIMIT_FRAME_PER_SECONDS.Length - 1)];
                break;
            case DEVICE_VOLUME_MAIN:
                SoundMgr.MAINVolume = (float)value;
                break;
            case DEVICE_VOLUME_BGM:
                SoundMgr.BGMVolume = (float)value;
                break;
            case DEVICE_VOLUME_EFFECT:
                SoundMgr.SFXVolume = (float)value;
                break;
            case DEVICE_VOLUME_VOICE:
                SoundMgr.VOCVolume = (float)value;
                break;
        }
    }

    public static Option? Find(string key) => key == null ? null : ByKey.GetValueOrDefault(key);

    public static object GetData(string key) => Find(key)?.Get() ?? 0;

    public static void SetData(string key, object value)
    {
        if (Find(key) is { IsKeptHere: true } option)
            option.Set(value);
    }

    public static TData_Setting? GetSettingData(string key) => mDefaultDataList.GetValueOrDefault(key);

    public static string GetSettingDataDefaultValue(string key) => GetSettingData(key)?.DefaultValue ?? "";

    public static string GetSettingDataDefaultValueNumber(string key) => GetSettingData(key)?.DefaultValue ?? "0";

    public static string GetSettingDataDescription(string key) => GetSettingData(key)?.Descriptions ?? "";

    public static string GetLanguageCode() => ((eLanguage)_setLanguage).ToString();
}
