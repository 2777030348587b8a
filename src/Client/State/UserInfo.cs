/*
 * Keeps what the client knows about the signed-in account: provider ids and tokens, its heroes,
 * the selected hero and that hero's full data. UserDataMgr holds the current record in a static
 * property and replaces it as a whole on reset. A hero list packet sets the entries and the
 * selection together. Sign-in ids go either to Preferences or to Secrets, and LoadId depends on
 * the way SaveId keeps those two stores apart.
 */
#nullable enable
namespace Vandor.Client;

/// <summary>Entry of the hero list from which the player chooses.</summary>
public sealed class EntryCharInfo
{
    public long char_id,
        exp,
        create_time,
        delete_time,
        last_logout_time;
    public string name = "";
    public ePlayerClassId class_id;
    public int head_type,
        wing_level,
        rank,
        level,
        battle_power,
        last_zone_id,
        wing_item_id;
    public List<int> equipment_item_id = [],
        costume_item_id = [];

    public EntryCharInfo() { }

    public EntryCharInfo(CHAR_LIST_INFO info)
    {
        (char_id, name, class_id, head_type) = (info.char_id, info.name, Convert_ClassId(info.class_id), info.head_type);
        (level, exp, battle_power, last_zone_id, wing_item_id) = (
            info.level,
            info.exp,
            info.battle_power,
            info.last_zone_id,
            info.wing_item_id
        );
        (create_time, delete_time, last_logout_time) = (info.create_time, info.delete_time, info.last_logout_time);
        // The ids are added to lists that this entry owns, so later changes to the packet's lists
        // don't show here. A null list in the packet would throw.
        equipment_item_id.AddRange(info.equipment_item_list);
        costume_item_id.AddRange(info.costume_item_list);
    }
}

/// <summary>Record of the signed-in account and its heroes.</summary>
public sealed class UserInfo
{
    public const string KeyProvider = "ProviderName",
        KeyAccount = "AccountName",
        KeyLinkID = "LinkID",
        KeyLinkGPGSID = "KeyLinkGPGSID";

    /// <summary>
    /// Null until LoadGPGSInfo or SaveGPGSInfo has run, so IsLinkedGooglePlay is false before then,
    /// even if an id is stored.
    /// </summary>
    string? mLinkedGPGSID;

    public string AccountID { get; set; } = "";
    public SERVICE_PROVIDER SelectProvide { get; set; }
    public List<SERVER_INFO>? ServerInfo { get; set; }

    /// <summary>The player's id at the provider. For a guest, the account id.</summary>
    public string LinkUserID { get; set; } = "";

    /// <summary>Token from the provider.</summary>
    public string ProviderToken { get; set; } = "";

    /// <summary>Token from the login server for the game server.</summary>
    public string AccessToken { get; set; } = "";

    public List<EntryCharInfo> entryCharInfoList { get; } = [];
    public long selectedCharId { get; private set; }
    public FullCharInfo myCharInfo { get; private set; } = new();
    public string _GMNote { get; private set; } = "";
    public bool _chatBlock { get; private set; }
    public bool _IsAdmobOn { get; set; }
    public bool _IsPCStyleServer { get; set; }
    public List<SERVER_CAMPAIGN>? _eventCampaignList { get; private set; }

    public void SetSelectedSimpleCharId(long charId) => selectedCharId = charId;

    /// <summary>Stores the account's heroes on this server, and selects the one played last.</summary>
    public void SetEntryCharInfoList(PACKET_ACK_CHAR_LIST packet)
    {
        // The same list object is refilled, so code that holds a reference to it sees the new
        // heroes.
        entryCharInfoList.Clear();
        entryCharInfoList.AddRange(packet.char_list_info.Select(static info => new EntryCharInfo(info)));
        // The last played hero counts only if the packet names one and it is still in the list;
        // otherwise -1 stands for no selection. With heroes 5 and 8, a last id of 8 selects 8,
        // while 9 gives -1. The list must already be filled at this point.
        selectedCharId =
            packet.last_char_idSpecified && entryCharInfoList.Exists(info => info.char_id == packet.last_char_id)
                ? packet.last_char_id
                : -1;
    }

    /// <summary>
    /// Announces the change of the account record, which the other setters here don't do.
    /// </summary>
    public void SetGMNote(string note)
    {
        _GMNote = note;
        Records.Changed(eRecord.Account);
    }

    public void SetChatBlock(bool block) => _chatBlock = block;

    public void SetEventCampaignList(List<SERVER_CAMPAIGN> list) => _eventCampaignList = list;

    /// <summary>
    /// Puts a fresh object in place instead of clearing the old one. Readers never find null, but a
    /// reference taken earlier still shows the previous hero.
    /// </summary>
    public void ResetFullCharInfo() => myCharInfo = new();

    public void SetProviderInfo(SERVICE_PROVIDER sp, string accountID, string linkID, string token) =>
        (SelectProvide, AccountID, LinkUserID, ProviderToken) = (sp, accountID, linkID, token);

    /// <summary>Stores the sign-in data for the next start. Account ids are stored as secrets, because an id is enough to sign
    /// in.</summary>
    public void SaveProviderInfo()
    {
        Preferences.Set(KeyProvider, SelectProvide.ToString());
        SaveId(KeyAccount, AccountID, isSecret: true);
        // A guest's link id is the account id, so it needs the same protection; the id from any
        // other provider is stored openly.
        SaveId(KeyLinkID, LinkUserID, isSecret: SelectProvide == SERVICE_PROVIDER.GUEST);
        Preferences.Save();
    }

    /// <summary>
    /// Leaves the id in one store only: a secret id overwrites the open entry, and an open id
    /// deletes the secret one. Without this, switching between guest and provider would leave an
    /// old id behind, and LoadId could return it.
    /// </summary>
    static void SaveId(string key, string id, bool isSecret)
    {
        Preferences.Set(key, isSecret ? "" : id);
        if (isSecret)
            Secrets.Set(key, id);
        else
            Secrets.Delete(key);
    }

    /// <summary>
    /// The open entry wins and Secrets is asked only if there is none, so a stale open entry would
    /// hide the secret id.
    /// </summary>
    public static string LoadId(string key) => Preferences.GetText(key) is { Length: > 0 } open ? open : Secrets.Get(key);

    /// <summary>
    /// TryParse also accepts numeric text, even for a number that has no member, so IsDefined is
    /// checked as well. Unknown or missing text falls back to GUEST.
    /// </summary>
    public static SERVICE_PROVIDER GetProvider(string provider) =>
        Enum.TryParse<SERVICE_PROVIDER>(provider, out var known) && Enum.IsDefined(known) ? known : SERVICE_PROVIDER.GUEST;

    public bool IsLinkedGooglePlay => !string.IsNullOrEmpty(mLinkedGPGSID);

    public void LoadGPGSInfo() => mLinkedGPGSID = Preferences.GetText(KeyLinkGPGSID);

    public void SaveGPGSInfo(string gpgsID)
    {
        // Memory and Preferences change in one step, so IsLinkedGooglePlay is right at once,
        // without another LoadGPGSInfo.
        Preferences.Set(KeyLinkGPGSID, mLinkedGPGSID = gpgsID);
        Preferences.Save();
    }

    public void ClearGPGSInfo() => SaveGPGSInfo("");
}

public sealed class UserDataMgr : MonoSingleton<UserDataMgr>
{
    public static UserInfo myUserInfo { get; private set; } = new();

    /// <summary>
    /// Drops tokens, hero list and selection together. Read myUserInfo anew each time, because a
    /// kept reference still points to the old record.
    /// </summary>
    static void ResetStatics() => myUserInfo = new();

    /// <summary>
    /// Only the full hero data goes; sign-in data and the hero list stay.
    /// </summary>
    static void ForgetHero() => myUserInfo.ResetFullCharInfo();

    static void ForgetSession() => GetMyCharInfo().ResetZoneParameter();

    public static void SetLoginInfo(string accessToken) => myUserInfo.AccessToken = accessToken;
}
