namespace Vandor.Client;

/// <summary>Global state of the client: the current scene, the connection, and the screen.</summary>
public static class Globals
{
    public enum eSCENE_TYPE
    {
        NONE = -1,
        START_SCENE,
        LOGIN_SCENE,
        PATCH_SCENE,
        CHARSELECT_SCENE,
        GAMEZONE_SCENE,
    }

    public const int MaxPlayerSlot = 4,
        MaxChatHistory = 100;
    public const int PCTargetFrameRate = 60;
    public const float ScreenRatioDefault = 16 / 9f;

    public static int SCREEN_NATIVE_RESOLUTIOIN_X,
        SCREEN_NATIVE_RESOLUTIOIN_Y;
    public static float ScreenRatioNative,
        ScreenSizeX,
        ScreenSizeY;

    /// <summary>Whether requests are sent to the servers.</summary>
    public static bool NetworkMode;

    /// <summary>Whether an automatic sign-in is running.</summary>
    public static bool isReconnect;
    public static bool isAssetBundle;
    public static bool isEnteredZone;

    /// <summary>Whether the zone is ready, so that its packets and new objects can be handled.</summary>
    public static bool isLockPacket;
    public static bool isGameZoneZekoConnect;
    public static eSCENE_TYPE _eSceneType;
    public static SceneObject mGameUIRoot,
        mGameZoneScene;

    /// <summary>Build time of the program, in server time.</summary>
    public static string CreateTime = "";

    /// <summary>Whether the player can open the profiles of listed players.</summary>
    public static bool isShowUserInfo = true;

    static void ResetStatics()
    {
        SCREEN_NATIVE_RESOLUTIOIN_X = SCREEN_NATIVE_RESOLUTIOIN_Y = 0;
        (ScreenRatioNative, ScreenSizeX, ScreenSizeY) = (0, 1280, 720);
        NetworkMode = isReconnect = isAssetBundle = isEnteredZone = isLockPacket = isGameZoneZekoConnect = false;
        isShowUserInfo = true;
        _eSceneType = eSCENE_TYPE.NONE;
        mGameUIRoot = mGameZoneScene = null;
        CreateTime = "";
    }

    public static eLanguage GetLanguage(int lang) => (eLanguage)lang;

    public static eLanguage GetCurrentLanguage() => (eLanguage)SettingUIOptions._setLanguage;

    public static eShoopGoodsBuildType GetShopBuildType() => eShoopGoodsBuildType.Global;

    /// <summary>Language for a system language code; English if the language isn't supported.</summary>
    public static eLanguage MatchLanguage(string langCode)
    {
        var code = langCode.ToLowerInvariant();
        if (Enum.GetNames<eLanguage>().Contains(code))
            return Enum.Parse<eLanguage>(code);
        if (code.Contains("zh"))
            return code.Contains("cn") || code.Contains("hans") ? eLanguage.zh_cn : eLanguage.zh_tw;
        GLog.MustLog("Invalid Input " + code);
        return eLanguage.en;
    }

    /// <summary>Decrypts data from the gate service. Every client has the key, so this protects nothing; it is just part of the
    /// format.</summary>
    public static string Decription(string strData) => string.IsNullOrEmpty(strData) ? "NULL" : Cipher.Open(strData);

    public static string Encription(string text) => Cipher.Close(text);

    static Vandor.Protocol.Wire.GateCipher Cipher => new(Deployment.GateKey, Deployment.GateVector);
}

public enum eLanguage
{
    ko,
    en,
    ar = 4,
    de = 37,
    es = 61,
    et = 82,
    fa = 86,
    End,
    fi,
    fr = 92,
    hi = 105,
    id = 114,
    it = 118,
    ja = 121,
    ms = 146,
    pt = 165,
    ru = 174,
    sv = 198,
    th = 209,
    tl = 211,
    tr = 215,
    vi = 227,
    zh_cn = 232,
    zh_tw = 236,
    km = 238,
}

public enum eShoopGoodsBuildType
{
    Global,
    RIR,
    DUD,
}
