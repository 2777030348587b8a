namespace Vandor.LocalServer;

/// <summary>Error numbers of the server's answers; the client has a text for each. A feature adds its own in its own file.</summary>
static partial class Errors
{
    public const int WrongProvider = 120001,
        OldProtocol = 120002,
        WrongToken = 120003,
        WrongAccount = 120006,
        ClosedServer = 120011,
        WrongServiceToken = 120018,
        WrongRequest = 120024;
    public const int SignedInElsewhere = 130000,
        NameTaken = 130001,
        WrongName = 130002,
        TooManyCharacters = 130003,
        NoCharacter = 130004;
    public const int SkillNotReady = 131001,
        TooFar = 131002,
        NoResource = 131003,
        MaxLevel = 131004,
        WrongSlot = 131005;
    public const int QuestNotReady = 132001;
    public const int NoItem = 134001,
        CannotUse = 134002,
        NoRoom = 134004,
        LootLost = 134005,
        NothingToLearn = 134151,
        NoRepute = 134152,
        TrustedEnough = 134153,
        Broken = 134083,
        TooPoor = 134039;
    public const int CannotGo = 135001;
    public const int Nobody = 136001,
        Declines = 136002,
        Taken = 136003,
        Full = 136004,
        NoRight = 136005,
        TooWeak = 136006,
        Busy = 136007,
        DoneAlready = 136008,
        TermsUnmet = 136009,
        ApplicationsClosed = 136010,
        NotListed = 136011,
        InvitationDeclined = 136012,
        NoGuild = 136013;
}
