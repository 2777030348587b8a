/*
 * Keeps the table that assigns a key to each action, and answers whether an action's key is held,
 * pressed or released. On waking, the manager builds the defaults and then loads the saved table
 * over an empty one; without a saved table it copies the defaults and saves them. Queries go
 * through Find, which can itself add a missing action to the table. Changes only set needSave, and
 * the update writes them at intervals, or the manager's destruction does. Without keyboard play on
 * waking, the tables stay null, which the methods have to tolerate.
 */
using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;

namespace Vandor.Client;

/// <summary>Actions that can have a key. Their numbers are saved in the player's settings: don't change them.</summary>
public enum eShortcutType
{
    /// <summary>
    /// Also the answer of GetShortcutType for a key that no action uses.
    /// </summary>
    None = 0,
    Skill_0 = 10,
    Skill_1,
    Skill_2,
    Skill_3,
    Skill_4,
    Skill_5,
    Skill_6,
    Skill_7,
    Skill_8,
    BasicAttack = 19,
    Potion_HP,
    Potion_MP,
    ChangeForm,
    Mount,
    Talk,
    Look_At_Target,
    Look_At_Front,
    SkillGroup_Left,
    SkillGroup_Right,
    /// <summary>
    /// Has the number 29, not 19, so Skill_0 + 9 gives BasicAttack instead of this action.
    /// </summary>
    Skill_9,
    /// <summary>
    /// Has the number 30. A new action of this group goes after it, since one inserted further up
    /// would shift the numbers that follow.
    /// </summary>
    Auto,
    Move = 100,
    Move_Forward,
    Move_Back,
    Move_Left,
    Move_Right,
    Move_Evade,
    UI = 200,
    UI_Character,
    UI_Skill,
    UI_Inventory,
    UI_Blacksmith,
    UI_Collection,
    UI_Quest,
    UI_Minimap,
    UI_Shop,
    UI_Setting,
}

/// <summary>Manager of the player's keys for actions, which are saved in the preferences.</summary>
public sealed partial class KeyboardShortCutManager : MonoSingletonDestroyOnLoad<KeyboardShortCutManager>
{
    public const string strKeyMappingSaveKey = "KeyMappingData",
        strControlModeSaveKey = "PCControlType";
    const float SaveEvery = 5;

    /// <summary>
    /// The order also decides which action GetShortcutType finds first in a fresh table. Actions
    /// missing here, such as Skill_0 or Move, have no key unless the saved settings contain one.
    /// </summary>
    static readonly (eShortcutType Action, Key Key)[] Defaults =
    [
        (eShortcutType.Skill_1, Key.Alpha1),
        (eShortcutType.Skill_2, Key.Alpha2),
        (eShortcutType.Skill_3, Key.Alpha3),
        (eShortcutType.Skill_4, Key.Alpha4),
        (eShortcutType.Skill_5, Key.Alpha5),
        (eShortcutType.Skill_6, Key.Alpha6),
        (eShortcutType.Skill_7, Key.Alpha7),
        (eShortcutType.Skill_8, Key.Alpha8),
        (eShortcutType.SkillGroup_Left, Key.Q),
        (eShortcutType.SkillGroup_Right, Key.E),
        (eShortcutType.Move_Forward, Key.W),
        (eShortcutType.Move_Back, Key.S),
        (eShortcutType.Move_Left, Key.A),
        (eShortcutType.Move_Right, Key.D),
        (eShortcutType.BasicAttack, Key.Keypad0),
        (eShortcutType.Talk, Key.F),
        (eShortcutType.Move_Evade, Key.Space),
        (eShortcutType.Look_At_Target, Key.Tab),
        (eShortcutType.Look_At_Front, Key.R),
        (eShortcutType.UI_Inventory, Key.I),
        (eShortcutType.UI_Skill, Key.K),
        (eShortcutType.UI_Character, Key.P),
        (eShortcutType.UI_Blacksmith, Key.O),
        (eShortcutType.UI_Collection, Key.H),
        (eShortcutType.UI_Quest, Key.J),
        (eShortcutType.UI_Minimap, Key.M),
        (eShortcutType.Skill_9, Key.Alpha9),
        (eShortcutType.Potion_HP, Key.Z),
        (eShortcutType.Potion_MP, Key.X),
        (eShortcutType.ChangeForm, Key.C),
        (eShortcutType.Mount, Key.V),
        (eShortcutType.Auto, Key.G),
        (eShortcutType.UI_Shop, Key.B),
        (eShortcutType.UI_Setting, Key.F10),
    ];

    /// <summary>All actions that can have a key, in the order in which the settings list them.</summary>
    public static IEnumerable<eShortcutType> Actions => Defaults.Select(entry => entry.Action);

    /// <summary>
    /// Ordered, because saving and GetShortcutType go through the entries in sequence. Giving an
    /// existing action another key keeps its place.
    /// </summary>
    OrderedDictionary<eShortcutType, Key> mDicFuncKeyMapping,
        mDicFuncKeyMapping_Default;
    bool needSave;
    float periodCheckSave;

    /// <summary>False on devices that are played by touch alone. No key counts as pressed then.</summary>
    public static bool IsKeyboardPlay { get; set; } = true;

    static void ResetStatics() => IsKeyboardPlay = true;

    public ePCControlType PCControlType { get; set; }

    protected override void AwakeSelf()
    {
        if (!IsKeyboardPlay)
            return;
        // Must come before loading: with no saved table, loading copies these defaults, and would
        // otherwise save an empty table.
        SetDefaultKey();
        LoadKeyMappingData();
        LoadPcControlMode();
    }

    /// <summary>
    /// Writes a change made since the last periodic check, which would otherwise be lost.
    /// </summary>
    protected override void OnDestroySelf() => ForceApplyKeyChange();

    protected override void OnUpdate()
    {
        // Starts at 0, so the first check comes with the first frame that takes any time; after
        // that SaveEvery sets the distance.
        if ((periodCheckSave -= Clock.Delta) < 0)
            ForceApplyKeyChange();
    }

    // ---- Mapping of actions to keys

    public void SetDefaultKey()
    {
        mDicFuncKeyMapping_Default = [];
        foreach (var (action, key) in Defaults)
            mDicFuncKeyMapping_Default[action] = key;
    }

    public void LoadKeyMappingData()
    {
        mDicFuncKeyMapping = [];
        if (!Preferences.Has(strKeyMappingSaveKey))
        {
            UseDefaultKeySetting();
            return;
        }
        // The text is a list of action.key pairs: "11.50,20.51," gives Skill_1 the key number 50
        // and Potion_HP the key number 51. A bad piece is logged and skipped while the others
        // still load, and Find later gives the skipped action its default. If an action occurs
        // twice, the last key counts.
        foreach (var piece in Preferences.GetText(strKeyMappingSaveKey).Split(',', StringSplitOptions.RemoveEmptyEntries))
        {
            var parts = piece.Split('.');
            if (parts.Length < 2)
                GLog.LogError("Invalid Key Mapping Data : 00");
            else if (!Number(parts[0], out var action))
                GLog.LogError("Invalid Key Mapping Data : 01");
            else if (!Number(parts[1], out var key) || key is < 0 or >= (int)Key.Count)
                GLog.LogError("Invalid Key Mapping Data : 02");
            else
                mDicFuncKeyMapping[(eShortcutType)action] = (Key)key;
        }
        static bool Number(string text, out int value) => int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out value);
    }

    public void SaveKeyMappingData()
    {
        // Without a loaded table there is nothing to write, and the saved text must stay as it is.
        if (mDicFuncKeyMapping is null)
            return;
        var text = new StringBuilder();
        // Leaves a comma at the end, which loading drops as an empty entry. Actions set to
        // Key.None are written too, so they don't count as missing next time.
        foreach (var (action, key) in mDicFuncKeyMapping)
            text.Append(CultureInfo.InvariantCulture, $"{(int)action}.{(int)key},");
        Preferences.Set(strKeyMappingSaveKey, text.ToString());
        Preferences.Save();
    }

    public void UseDefaultKeySetting()
    {
        if (mDicFuncKeyMapping is not null && mDicFuncKeyMapping_Default is not null)
        {
            // Clearing first also removes actions that have no default and restores the order of
            // the defaults.
            mDicFuncKeyMapping.Clear();
            foreach (var (action, key) in mDicFuncKeyMapping_Default)
                mDicFuncKeyMapping[action] = key;
        }
        SaveKeyMappingData();
    }

    /// <summary>
    /// Returns false with Escape if the action has neither an entry nor a default. True doesn't
    /// mean a usable key: it may be Key.None.
    /// </summary>
    bool Find(eShortcutType action, out Key key)
    {
        key = Key.Escape;
        if (mDicFuncKeyMapping is null)
            return false;
        if (mDicFuncKeyMapping.TryGetValue(action, out var known))
        {
            key = known;
            return true;
        }
        // Take a saved table without Auto, whose default is G. If G is free, Auto gets it; if
        // another action has G, Auto gets Key.None. Either way the entry is stored and marked for
        // saving, so the next call finds it above. Because of this, don't call Find while looping
        // over the table.
        if (mDicFuncKeyMapping_Default is null || !mDicFuncKeyMapping_Default.TryGetValue(action, out known))
            return false;
        // The saved settings are older than this action: it gets its default key, unless that is in use.
        ChangeShortcutKey(action, key = IsHaveKeyCode(known) ? Key.None : known);
        return true;
    }

    public Key GetMappedKey(eShortcutType type) => Find(type, out var key) ? key : Key.Escape;

    public string GetKeyString(eShortcutType type) => Find(type, out var key) ? GetKeyString(key) : "";

    /// <summary>
    /// The cast relies on the numbers of the digit keys being their character codes, so Alpha1
    /// gives "1".
    /// </summary>
    public static string GetKeyString(Key key) => key is >= Key.Alpha0 and <= Key.Alpha9 ? ((char)key).ToString() : Keyboard.NameOf(key);

    /// <summary>Name of a key as the settings and texts write it.</summary>
    public static string GetKeyName(Key key) => GetKeyString(key).Replace("Keypad", "Num ");

    /// <summary>
    /// Matches a capital letter followed by word characters, so {Skill_1} is found but {0} and
    /// {mount} stay in the text. NameKeys also leaves a match alone if no action has that name.
    /// </summary>
    [GeneratedRegex(@"\{([A-Z]\w*)\}")]
    private static partial Regex ActionNames();

    /// <summary>Replaces each action in braces, for example {Mount}, by its present key, or by its name if it has no key.</summary>
    public string NameKeys(string text) =>
        KoreanParticles.Fit(
            ActionNames()
                .Replace(
                    text,
                    match =>
                        !Enum.TryParse<eShortcutType>(match.Groups[1].Value, out var action) ? match.Value
                        : KeyOf(action, out var key) ? GetKeyName(key)
                        : GetLanguageText("StringFuncShortCutType_" + action)
                )
        );

    /// <summary>
    /// Doesn't take the key from another action that uses it; ask IsHaveKeyCode or GetShortcutType
    /// first if it must be unique.
    /// </summary>
    public void ChangeShortcutKey(eShortcutType type, Key key)
    {
        if (mDicFuncKeyMapping is null)
            return;
        mDicFuncKeyMapping[type] = key;
        needSave = true;
    }

    public bool IsHaveKeyCode(Key key) => mDicFuncKeyMapping is not null && mDicFuncKeyMapping.Values.Contains(key);

    /// <summary>
    /// Returns the first match if several actions share the key. An action missing from the saved
    /// table isn't seen until Find has added it.
    /// </summary>
    public eShortcutType GetShortcutType(Key key)
    {
        if (mDicFuncKeyMapping is not null)
            foreach (var (action, its) in mDicFuncKeyMapping)
                if (its == key)
                    return action;
        return eShortcutType.None;
    }

    public void ForceApplyKeyChange()
    {
        // Restarts the countdown even if nothing has changed, otherwise the update would call this
        // in every frame.
        periodCheckSave = SaveEvery;
        if (!needSave)
            return;
        needSave = false;
        SaveKeyMappingData();
    }

    public void LoadPcControlMode() =>
        PCControlType = Preferences.GetInt(strControlModeSaveKey) == 1 ? ePCControlType.Expert : ePCControlType.Normal;

    /// <summary>
    /// Writes at once, without needSave. Loading compares with 1, so Expert must keep that number
    /// to be recognized.
    /// </summary>
    public void SavePcControlMode()
    {
        Preferences.Set(strControlModeSaveKey, (int)PCControlType);
        Preferences.Save();
    }

    // ---- State of the keys

    // GetMappedKey returns Escape for an action without a key, which mustn't react to that key.
    bool KeyOf(eShortcutType type, out Key key) => Find(type, out key) && key != Key.None && IsKeyboardPlay;

    public bool GetKey(eShortcutType type) => KeyOf(type, out var key) && Input.Held(key);

    public bool GetKeyDown(eShortcutType type) => KeyOf(type, out var key) && Input.Down(key);

    public bool GetKeyUp(eShortcutType type) => KeyOf(type, out var key) && Input.Up(key);

    /// <summary>
    /// Opposite keys cancel out: right alone gives 1, left alone -1, both or neither 0. GJoystick
    /// adds the arrow keys to this and limits the sum.
    /// </summary>
    public float GetAxis(bool isHorizontal)
    {
        var (less, more) = isHorizontal
            ? (eShortcutType.Move_Left, eShortcutType.Move_Right)
            : (eShortcutType.Move_Back, eShortcutType.Move_Forward);
        return (GetKey(more) ? 1 : 0) - (GetKey(less) ? 1 : 0);
    }
}
