/*
 * Holds the game's options from start to save. LoadOptionInfo combines each option's default with
 * the value in Preferences, passes the result to SetValue for its effect on the device and to
 * Option.Set for the live value. SaveOptionInfo later reads the live values back through
 * Option.Get. Saving and row lookups depend on LoadOptionInfo having run, because it fills the
 * shared _registered and mDefaultDataList. ResetStatics undoes that, so a new load has to follow
 * it.
 */
using System.Globalization;

namespace Vandor.Client;

public static partial class SettingUIOptions
{
    /// <summary>
    /// Kept values count only while the stored number equals this one. After a change here, the
    /// next start ignores the kept values and begins with defaults again.
    /// </summary>
    const int _gameOptionVer = 6;
    const string DEFAULT_KEY_INVENTORY = "UICategory_Inventory";
    /// <summary>
    /// The frame limit option holds a position in this array, not a rate: 2 stands for 30.
    /// Reordering the entries changes the meaning of values already kept on devices.
    /// </summary>
    static readonly int[] LIMIT_FRAME_PER_SECONDS = [15, 24, 30, 60];

    /// <summary>One option: how to read and write its live value, and which item of a list row is its default, if it isn't a row's own.</summary>
    sealed record Option(string Key, Func<object> Get, Action<object> Set, (string Row, int Item)? Share = null)
    {
        /// <summary>
        /// Read once, when the option is constructed, so the live value must already have its
        /// initial content then. ResetStatics restores this value, and its type decides how Parse
        /// reads text.
        /// </summary>
        public object Start { get; } = Get();

        /// <summary>
        /// The type comes from Start, and text that doesn't fit gives Start back: "abc" or "0.5"
        /// for a whole number, "NaN" for a fraction. The invariant culture makes "0.5" read the
        /// same on a system that writes decimals with a comma.
        /// </summary>
        public object Parse(string text) =>
            Start switch
            {
                int => int.TryParse(text, CultureInfo.InvariantCulture, out var number) ? number : Start,
                float => float.TryParse(text, CultureInfo.InvariantCulture, out var number) && float.IsFinite(number) ? number : Start,
                _ => text,
            };
    }

    static Dictionary<string, Option> _byKey;
    /// <summary>
    /// Built from All at first use. ToDictionary throws if two options have the same key.
    /// </summary>
    static Dictionary<string, Option> ByKey => _byKey ??= All.ToDictionary(option => option.Key);
    /// <summary>
    /// Keys that received a default in the last load. SaveOptionInfo writes only these, so an
    /// option that was skipped for a malformed list row doesn't overwrite what is kept for it.
    /// </summary>
    static readonly HashSet<string> _registered = [];
    static Dictionary<string, TData_Setting> mDefaultDataList = [];

    static void ResetStatics()
    {
        // This restores the live values only; device settings such as volume are untouched,
        // because SetValue isn't called.
        foreach (var option in All)
            option.Set(option.Start);
        _isBlockInviteFriend = _isBlockInviteWhisper = _isBlockInviteParty = _isBlockDuelRequest = false;
        _registered.Clear();
        mDefaultDataList = [];
    }

    /// <summary>At the start: defaults from the table, then what the device has kept, unless that belongs to an older set of options.</summary>
    public static void LoadOptionInfo()
    {
        // Must be read before the version is written at the end of this method, or kept values
        // would always seem current.
        var isKept = Preferences.GetInt(GAMEOPTION_VERSION) == _gameOptionVer;
        _registered.Clear();
        mDefaultDataList = [];
        // With TryAdd the first of two rows with the same name wins, where Add would throw.
        foreach (var row in GExcelTableMgr.SettingTable.arrayData)
            mDefaultDataList.TryAdd(row.Name, row);
        // Must come before the loop: Default takes a text option's live value as its default, so
        // the loop then picks this one up.
        if (!isKept)
            _shortkeySlot_00 = DEFAULT_KEY_INVENTORY;
        foreach (var option in All)
        {
            if (Default(option) is not { } value)
                continue;
            _registered.Add(option.Key);
            if (isKept && Preferences.Has(option.Key))
                value = Allowed(option, option.Parse(Preferences.GetText(option.Key)), value);
            // Asked for when the program was started.
            if (option.Key == GRAPHIC_WINDOW && Runtime.Platform.FullScreen)
                value = FULL_SCREEN;
            // Both calls are needed. SetValue only reaches the device, and Set only changes the
            // live value that GetData and SaveOptionInfo read.
            SetValue(option.Key, value);
            option.Set(value);
        }
        // Until he has chosen, the machine does.
        if (!isKept || !Preferences.Has(GRAPHIC_QUALITY))
            SetGraphicPreset((int)SonMgr.CheckDevicePerformance());
        // The values of older options must not count again after a sudden end.
        if (!isKept && Preferences.Has(GAMEOPTION_VERSION))
            SaveOptionInfo();
        // The version may be stored without any option values beside it. The next start then has
        // isKept true, and options without a kept value still get their default through the Has
        // check above.
        Preferences.Set(GAMEOPTION_VERSION, _gameOptionVer);
        Preferences.Save();
    }

    /// <summary>What was kept, unless there is no such choice.</summary>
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

    /// <summary>
    /// If this gives null or an empty list, Allowed accepts any number. Otherwise a kept 7 among
    /// choices 0 to 3 falls back to the default.
    /// </summary>
    static List<TData_SettingEnumDefine> Choices(int option) => GExcelTableMgr.SettingEnumDefineTable.TryGetDataListById(option);

    /// <summary>How many metres auto play looks for foes, by the place of its slider.</summary>
    public static int GetDetectRange(float value) => Math.Clamp((int)(value * 10 + 10 + 0.001f), 10, 20);

    // A list row with the wrong number of items leaves its options to themselves.
    static object Default(Option option)
    {
        // Get is used rather than Start, so that a text assigned just before the load loop counts
        // as the default.
        if (option.Start is string)
            return option.Get();
        if (option.Key == GRAPHIC_RESOLUTION)
            return ResolutionManager.instance.GetDefaultResolutionIndex_PC(ResolutionManager.UsualWidth);
        // Without a table row the text is "0", so a numeric option defaults to 0 and not to its
        // Start.
        if (option.Share is not { } share)
            return option.Parse(GetSettingDataDefaultValueNumber(option.Key));
        // Several options can share one row, each taking its own item: with "1|0|1" and three
        // sharing options, item 1 is 0. If only two options shared that row, the lengths would
        // differ and both would get null, which LoadOptionInfo skips.
        var items = GetSettingDataDefaultValue(share.Row).Split('|');
        return items.Length == All.Count(other => other.Share?.Row == share.Row) ? option.Parse(items[share.Item]) : null;
    }

    public static void SaveOptionInfo()
    {
        // The value's runtime type selects the matching Preferences.Set. Loading reads them all
        // back as text and lets Parse restore the type.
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

    /// <summary>What an option changes on the device at once.</summary>
    public static void SetValue(string key, object value)
    {
        // Keys without a case have no effect on the device. The value must be boxed in the exact
        // type, since unboxing an int as a float throws.
        switch (key)
        {
            case GRAPHIC_QUALITY:
                ApplyQuality((int)value);
                break;
            case GRAPHIC_WINDOW:
                Runtime.Platform.FullScreen = (int)value == FULL_SCREEN;
                break;
            case GRAPHIC_LIMIT_PER_SECOND:
                // Clamping keeps an outside position usable: -1 gives 15 and 9 gives 60.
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

    /// <summary>
    /// The four block flags are stored as bool but given out as 1 or 0, like switches. A null or
    /// unknown key gives 0.
    /// </summary>
    public static object GetData(string key) =>
        key switch
        {
            SOCIAL_BLOCK_REQUEST_FRIEND => _isBlockInviteFriend ? 1 : 0,
            SOCIAL_BLOCK_REQUEST_WHISPER => _isBlockInviteWhisper ? 1 : 0,
            SOCIAL_BLOCK_REQUEST_PARTY => _isBlockInviteParty ? 1 : 0,
            SOCIAL_BLOCK_REQUEST_DUEL => _isBlockDuelRequest ? 1 : 0,
            _ => key != null && ByKey.TryGetValue(key, out var option) ? option.Get() : 0,
        };

    /// <summary>
    /// Changes the live value only. Call SetValue as well if the device must follow; unknown keys
    /// are ignored.
    /// </summary>
    public static void SetData(string key, object value)
    {
        if (ByKey.TryGetValue(key, out var option))
            option.Set(value);
    }

    /// <summary>
    /// Gives null for a key without a table row, and for every key before LoadOptionInfo has run.
    /// </summary>
    public static TData_Setting GetSettingData(string key) => mDefaultDataList.GetValueOrDefault(key);

    public static string GetSettingDataDefaultValue(string key) => GetSettingData(key)?.DefaultValue ?? "";

    public static string GetSettingDataDefaultValueNumber(string key) => GetSettingData(key)?.DefaultValue ?? "0";

    public static string GetSettingDataDescription(string key) => GetSettingData(key)?.Descriptions ?? "";

    /// <summary>
    /// A number without a name in eLanguage comes out as its digits.
    /// </summary>
    public static string GetLanguageCode() => ((eLanguage)_setLanguage).ToString();
}
