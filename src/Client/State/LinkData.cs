#nullable enable
namespace Vandor.Client;

/// <summary>Sign-in data stored on this machine, for each provider. Ids are stored with the options; tokens and the password are stored as
/// secrets.</summary>
public static class LinkData
{
    const string KeyPassword = "LinkTolenPw";

    static readonly Dictionary<SERVICE_PROVIDER, (string Id, string Token)> Keys = new()
    {
        [SERVICE_PROVIDER.GOOGLE] = ("LinkGoogleId", "LinkGoogleToken"),
        [SERVICE_PROVIDER.FACEBOOK] = ("LinkFBId", "LinkFBToken"),
        [SERVICE_PROVIDER.NAVER] = ("LinkNaverId", "LinkNaverToken"),
        [SERVICE_PROVIDER.GAMECENTER] = ("LinkGCenterId", "LinkGCenterToken"),
        [SERVICE_PROVIDER.APPLE] = ("LinkAppleId", "LinkAppleToken"),
        [SERVICE_PROVIDER.OWN] = ("LinkOwnId", "LinkOwnToken"),
        [SERVICE_PROVIDER.TOLEN] = ("LinkTolenId", "LinkTolenToken"),
    };

    /// <summary>Provider of the sign-in that is waiting for its answer.</summary>
    public static SERVICE_PROVIDER mLastProvider { get; private set; }
    public static string mLastUserID { get; private set; } = "";
    public static string mLastToken { get; private set; } = "";

    static void ResetStatics() => ClearLast();

    public static void SetLast(SERVICE_PROVIDER sp, string userId, string userToken) =>
        (mLastProvider, mLastUserID, mLastToken) = (sp, userId ?? "", userToken ?? "");

    public static void ClearLast() => SetLast(SERVICE_PROVIDER.GUEST, "", "");

    /// <summary>The provider that the player has just linked, for an answer that doesn't name it; null if there is none.</summary>
    public static SERVICE_PROVIDER_INFO? Last =>
        mLastProvider == SERVICE_PROVIDER.GUEST ? null : new() { service_provider = mLastProvider, service_id = mLastUserID };

    /// <summary>Token of the current sign-in with the provider, or the stored one.</summary>
    public static string TokenOf(SERVICE_PROVIDER sp) => sp == mLastProvider && mLastToken.Length > 0 ? mLastToken : GetToken(sp);

    public static string Password
    {
        get => Secrets.Get(KeyPassword);
        set => Secrets.Set(KeyPassword, value);
    }

    public static string GetId(SERVICE_PROVIDER sp) => Keys.TryGetValue(sp, out var key) ? Preferences.GetText(key.Id) : "";

    public static string GetToken(SERVICE_PROVIDER sp) => Keys.TryGetValue(sp, out var key) ? Secrets.Get(key.Token) : "";

    public static bool IsLinked(SERVICE_PROVIDER sp) =>
        sp == SERVICE_PROVIDER.GUEST
            ? UserInfo.GetProvider(Preferences.GetText(UserInfo.KeyProvider)) == SERVICE_PROVIDER.GUEST
                && UserInfo.LoadId(UserInfo.KeyAccount).Length > 0
            : GetId(sp).Length > 0;

    public static void SaveLinkInfo(SERVICE_PROVIDER sp, string userId, string userToken)
    {
        if (Keys.TryGetValue(sp, out var key))
        {
            Preferences.Set(key.Id, userId);
            Secrets.Set(key.Token, userToken);
        }
        Preferences.Save();
    }

    public static void ClearLinkAccount(SERVICE_PROVIDER removeSP)
    {
        Forget(removeSP);
        if (removeSP == SERVICE_PROVIDER.TOLEN)
            Secrets.Delete(KeyPassword);
        Preferences.Save();
    }

    static void Forget(SERVICE_PROVIDER sp)
    {
        if (!Keys.TryGetValue(sp, out var key))
            return;
        Preferences.Delete(key.Id);
        Secrets.Delete(key.Token);
    }

    /// <summary>Forgets all other providers. The password is kept, because a return to the publisher's account needs it.</summary>
    public static void ClearLinkExceptAccount(SERVICE_PROVIDER exceptSP)
    {
        foreach (var sp in Keys.Keys)
            if (sp != exceptSP)
                Forget(sp);
        Preferences.Save();
    }

    public static void ClearLinkAccount()
    {
        foreach (var sp in Keys.Keys)
            Forget(sp);
        Secrets.Delete(KeyPassword);
        Preferences.Save();
    }

    /// <summary>Makes this the account of this machine, with the given provider as the only one.</summary>
    public static void Adopt(SERVICE_PROVIDER sp, string accountId, string userId, string userToken)
    {
        SaveLinkInfo(sp, userId, userToken);
        UserDataMgr.myUserInfo.SetProviderInfo(sp, accountId, userId, userToken);
        UserDataMgr.myUserInfo.SaveProviderInfo();
        ClearLinkExceptAccount(sp);
    }

    /// <summary>Applies the account from a server's answer. If a guest's account was linked to a provider, it is no longer stored as a
    /// guest's.</summary>
    public static void Adopt(SERVICE_PROVIDER_INFO provider, string accountId)
    {
        var sp = provider?.service_provider ?? SERVICE_PROVIDER.GUEST;
        if (string.IsNullOrEmpty(accountId))
            accountId = UserDataMgr.myUserInfo.AccountID;
        Adopt(sp, accountId, provider?.service_id is { Length: > 0 } id ? id : accountId, TokenOf(sp));
        if (sp == SERVICE_PROVIDER.GUEST)
            Guest = accountId;
        else
            ForgetGuest(accountId);
    }

    /// <summary>Signs out. A guest's account id stays stored for its nation.</summary>
    public static void SignOut()
    {
        ClearLinkAccount();
        UserDataMgr.myUserInfo.SetProviderInfo(SERVICE_PROVIDER.GUEST, "", "", "");
        UserDataMgr.myUserInfo.SaveProviderInfo();
    }

    const string KeyPlace = "AccountPlace",
        Home = "home",
        Away = "away";

    /// <summary>Host of the server that the client plays on; "home" for this machine's own.</summary>
    static string Host =>
        Deployment.AtHome ? Home
        : Uri.TryCreate(Deployment.GateAddress, UriKind.Absolute, out var gate) ? gate.Host
        : Away;

    /// <summary>Host and port of the gate, since several servers may share a host.</summary>
    static string Place =>
        !Deployment.AtHome && Uri.TryCreate(Deployment.GateAddress, UriKind.Absolute, out var gate) ? $"{gate.Host}:{gate.Port}" : Host;

    /// <summary>Signs out if the stored account belongs to another server. Each server keeps its guest, and none gets another one's
    /// password.</summary>
    public static void SignOutIfServerChanged()
    {
        // Older versions stored the host without the port.
        if (Preferences.GetText(KeyPlace, Place) is var last && last != Place && last != Host)
            SignOut();
        Preferences.Set(KeyPlace, Place);
        Preferences.Save();
    }

    /// <summary>Names of the secrets in which a nation's guest is stored: that of the server, and that of its host, in case the gate moves
    /// to another port.</summary>
    static string[] GuestKeys(GameServiceNation nation) =>
        Place == Host ? [$"{nation}_GuestAccountKey_{Host}"] : [$"{nation}_GuestAccountKey_{Place}", $"{nation}_GuestAccountKey_{Host}"];

    /// <summary>Names that older versions used, which didn't say of which server the guest was, or only that it wasn't this machine's
    /// own.</summary>
    static string[] OldGuestKeys(GameServiceNation nation)
    {
        var old = $"{nation}_GuestAccountKey";
        return Deployment.AtHome ? [old] : [$"{old}_{Away}", old];
    }

    /// <summary>Account id of the guest in the current nation and place. Stored as a secret, because it is all that is needed to sign in.
    /// An id from an older version, or of another server on the same host, is tried wherever no guest is stored. Older ids stay until a
    /// server has accepted them.</summary>
    public static string Guest
    {
        get =>
            GuestKeys(ZekoSessionMgr._Nation)
                .Concat(OldGuestKeys(ZekoSessionMgr._Nation))
                .Select(Secrets.Get)
                .FirstOrDefault(static id => id.Length > 0, "");
        set
        {
            foreach (var key in GuestKeys(ZekoSessionMgr._Nation))
                Secrets.Set(key, value);
            foreach (var old in OldGuestKeys(ZekoSessionMgr._Nation))
                DeleteIfHolds(old, value);
        }
    }

    /// <summary>Deletes all keys to an account that was linked or deleted. The guest of a closed nation has a second key, in the global
    /// one.</summary>
    public static void ForgetGuest(string accountId)
    {
        foreach (var nation in Enum.GetValues<GameServiceNation>())
        foreach (var key in GuestKeys(nation).Concat(OldGuestKeys(nation)))
            DeleteIfHolds(key, accountId);
    }

    static void DeleteIfHolds(string key, string accountId)
    {
        if (Secrets.Get(key) == accountId)
            Secrets.Delete(key);
    }
}
