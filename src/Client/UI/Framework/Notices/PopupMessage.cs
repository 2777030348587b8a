using System.Text.RegularExpressions;

namespace Vandor.Client;

/// <summary>Popup that shows all short notices over the game. Banners wait for their turn in the <see cref="ScreenQueue"/>, rolling texts
/// run one after the other, and a single line is replaced by the next of its kind.</summary>
public sealed class PopupMessage : BasePopup
{
    const float LineTime = 4,
        Fade = 0.5f,
        CardFade = 0.3f,
        TimeToRead = 1,
        StaysNew = 60,
        Aside = 3000;

    /// <summary>Line for system messages. It also shows during dialogues, because it says why an action was refused.</summary>
    const string SystemLine = "system_msg";

    /// <summary>Line for a boss's warning. Its time also runs while it is hidden, since a warning is of no use once the attack has
    /// landed.</summary>
    const string BattleLine = "battle_msg";

    /// <summary>Queue entry for one banner.</summary>
    sealed class NotifyMsg(PopupMessage place, eNotifyType type, string value1, string value2) : ScreenEntry
    {
        Routine _routine;
        double _since;

        public override eAllowed Kind => eAllowed.Notices;
        public override bool IsShown => ReferenceEquals(place._presented, this);
        public bool IsPlace => type == eNotifyType.ZONE;

        public bool Names(string text) => IsPlace && value1 == text;

        // The name of a place would cover the texts of a window or popup, and after a dialogue the quest's reward.
        public override bool Lasts => !IsPlace || !Moment.Holds(eMoment.Talk) && !Moment.IsCovered;

        // The end of a quest or a run often raises the level or completes an achievement, and that banner would cover the result, or what
        // the lesson after it explains. An achievement for a companion would tell what a card hides.
        public override bool IsHeldBack =>
            PopupQuestComplete.IsOpen
            || Moment.IsLesson
            || PopupDungeonResult.IsOpen
            || PopupGuildWarResult.IsOpen
            || PopupDispatchResult.IsOpen
            || PopupMopUp.IsOpen
            || PopupGachaEffect.HidesItems;

        public override void Show()
        {
            (place._presented, _since) = (this, Clock.Time);
            _routine = place.StartRoutine(place.Present(type, value1, value2));
            if (_routine == null)
                place._presented = null;
        }

        public override bool Withdraw()
        {
            place.StopRoutine(_routine);
            if (place._banner != null)
                place._banner.SetActive(false);
            place._presented = null;
            // Show the banner again later only if the player had no time to read it.
            return Clock.Time - _since < TimeToRead;
        }
    }

    readonly Queue<string> mRollingList = new(),
        mRollingBottomList = new();

    /// <summary>Lines that are shown as soon as <see cref="MustWait"/> ends.</summary>
    readonly Queue<(eNotifyType Type, string Text)> _waiting = new();

    /// <summary>Single lines by path, with the seconds each still stays.</summary>
    readonly Dictionary<string, float> _lines = [];
    bool _showsOthers = true;
    NotifyMsg _presented;
    SceneObject _banner;
    bool _rolling;
    int mCheckZoneId,
        mOldFakeItemId;

    /// <summary>Seconds since the card of a quest item appeared; <see cref="LineTime"/> while there is none.</summary>
    float mFakeCurTime = LineTime;
    SceneObject mGoEffectLevelUpWing;

    /// <summary>Whether a banner is shown in the middle of the screen.</summary>
    public bool IsPresenting => _presented != null;

    /// <summary>Whether the notices are moved off the screen during a cutscene. Their remaining time is kept meanwhile.</summary>
    public bool IsAside
    {
        get => Transform.LocalPosition.X != 0;
        set => Transform.LocalPosition = new(value ? Aside : 0, 0, 0);
    }

    /// <summary>Whether news about the hero would disturb a dialogue, or tell what is on cards that still lie face down.</summary>
    static bool MustWait => Moment.Holds(eMoment.Talk) || PopupGachaEffect.HidesItems;

    public void UINotify(eNotifyType type, string value1, string value2 = "")
    {
        switch (type)
        {
            case eNotifyType.MISSION_MSG when MustWait:
                _waiting.Enqueue((type, value1));
                break;
            case eNotifyType.MISSION_MSG:
                MissionLines.Show(value1);
                break;
            case eNotifyType.SYSTEM_MSG:
                ShowLine(SystemLine, "txt_msg", value1);
                break;
            case eNotifyType.BATTLE_MSG:
                ShowLine(BattleLine, "txt_notice", value1);
                break;
            case eNotifyType.PK_MSG:
                ShowLine("spr_pk", "txt_pk", value1);
                break;
            case eNotifyType.ROLLING_MSG:
                mRollingList.Enqueue(value1);
                break;
            case eNotifyType.ROLLING_MSG_BOTTOM:
                mRollingBottomList.Enqueue(value1);
                break;
            case <= eNotifyType.ROLLING_MSG_BOTTOM:
                // News of the world, such as the start of a race, isn't true for long, and the chat keeps it. What concerns the hero himself
                // waits for the end of any dialogue.
                var ends = type == eNotifyType.NOTIFY_MSG ? Clock.Real + StaysNew : double.PositiveInfinity;
                // A hero who fights at the border of a place enters it again and again. The name of the last place must come last.
                if (type == eNotifyType.ZONE)
                    ScreenQueue.Drop(entry => entry is NotifyMsg notice && notice.Names(value1));
                ScreenQueue.Add(new NotifyMsg(this, type, value1, value2) { WaitsUntil = ends });
                break;
        }
    }

    NotifyLines MissionLines => GUtilCore.GetChild<NotifyLines>(Owner, "mission_msg");

    void ShowLine(string path, string label, string text)
    {
        GUtil.SetUILabelText(Owner, path + "/" + label, text);
        GUtilCore.SetActive(Owner, path, _showsOthers || path == SystemLine);
        _lines[path] = LineTime;
    }

    void HideLine(string path)
    {
        GUtilCore.SetActive(Owner, path, false);
        _lines.Remove(path);
    }

    void StepLines()
    {
        if (IsAside || !Moment.Allows(eAllowed.Notices))
            MissionLines.Wait(Clock.Delta);
        if (IsAside)
            return;
        if (_showsOthers != Moment.Allows(eAllowed.Notices))
        {
            _showsOthers = !_showsOthers;
            MissionLines.Get<Panel>().Alpha = _showsOthers ? 1 : 0;
            foreach (var path in _lines.Keys)
                GUtilCore.SetActive(Owner, path, _showsOthers || path == SystemLine);
        }
        foreach (var (path, left) in _lines)
            if (!_showsOthers && path is not (SystemLine or BattleLine))
                continue;
            // A boss's warning is of no use to a fallen hero, and would cover what he has lost.
            else if (left > Clock.Delta && !(path == BattleLine && PopupRevival.IsOpen))
                _lines[path] = left - Clock.Delta;
            else
                HideLine(path);
    }

    public void HideSystemMessage() => HideLine(SystemLine);

    /// <summary>Shows a system message about an item that the hero got. Unlike a refusal, it can wait.</summary>
    public void UINotifyItemNews(string text) => _waiting.Enqueue((eNotifyType.SYSTEM_MSG, text));

    /// <summary>Shows the wanted player whom I have killed, and the bounty I get.</summary>
    public void UINotifyPkBounty(CHAR_BASIC_INFO info, long channelId, int bountyCoin)
    {
        ShowLine("pk_bounty", "txt_msg", StringFormatKey("UI_Bounty_Msg_BountyComplete", GUtilCore.Literal(info.char_name)));
        GUtilCore.GetChild<PvpWantedSlot>(Owner, "pk_bounty/card").SetSlotInfo(info, bountyCoin, GetCurrentZoneID(), channelId);
    }

    public void UINotifyPkCurse(int debuffId, string value)
    {
        ShowLine("pk_curse", "txt_msg", value);
        if (GExcelTableMgr.StatusEffectTable.TryGetData(debuffId) is { } row)
            GUtil.SetUISpriteAtlasSpr(Owner, "pk_curse/spr_icon", row.IconAtlas, row.IconSprite);
    }

    /// <summary>Shows a quest item that is part of the story only and isn't put into the bag.</summary>
    public void UINotifyFakeQuestItem(int fakeItemId)
    {
        if (fakeItemId != mOldFakeItemId && GExcelTableMgr.ItemTable.GetData(fakeItemId, out var row))
        {
            GUtil.SetUISpriteAtlasSpr(Owner, "spr_fake_bg/spr_icon", row.IconAtlas, row.IconSprite);
            GUtil.SetUILabelText(Owner, "spr_fake_bg/txt_name", GetLanguageText(row.Name));
            mOldFakeItemId = fakeItemId;
        }
        mFakeCurTime = 0;
        GUtilCore.SetActive(Owner, "spr_fake_bg", true);
    }

    void FadeQuestItem()
    {
        if (mFakeCurTime >= LineTime)
            return;
        var card = GUtilCore.GetChild<Panel>(Owner, "spr_fake_bg");
        mFakeCurTime += Clock.Delta;
        if (mFakeCurTime < LineTime && (MainUIWnd.instance == null || MainUIWnd.instance.IsShowMainUIAll))
            card.Alpha = Math.Clamp(Math.Min(mFakeCurTime, LineTime - mFakeCurTime) / CardFade, 0, 1);
        else
        {
            mFakeCurTime = LineTime;
            card.Owner.SetActive(false);
        }
    }

    BannerMsg Banner => GUtilCore.GetChild<BannerMsg>(Owner, "banner_msg");

    /// <summary>Shows a banner with another player's question. Dropped during a wyvern flight: the player can't answer, and the question
    /// would expire.</summary>
    public void UINotifyBanner(
        eNotifyType type,
        eBannerVoteType voteType,
        string value,
        Callback_OnClickVote callbackVote = null,
        int itemID = 0,
        int itemValue = 0,
        float agreeSecond = 0,
        long voteSerialNum = 0,
        int zoneId = 0,
        Func<bool> lastsWhile = null
    )
    {
        if (CutSceneUIMgr.mIsRideWyvern)
            return;
        if (Banner.Is(out var banner))
            banner.ShowBanner(type, voteType, value, callbackVote, itemID, itemValue, agreeSecond, voteSerialNum, zoneId, lastsWhile);
        else
            callbackVote?.Invoke(false, voteSerialNum);
    }

    public void UINotifyBannerClose()
    {
        if (Banner.Is(out var banner))
            banner.OnClick_BannerExit();
    }

    public void UINotifyVoteEnd()
    {
        if (Banner.Is(out var banner))
            banner.EndVote();
    }

    protected override void OnLateUpdate()
    {
        FadeQuestItem();
        StepLines();
        // After a dungeon, its window opens again while the name of the place is shown.
        if (_presented is { Lasts: false })
            _presented.Withdraw();
        ScreenQueue.Run();
        // Rolling text would cover the speaker's face, so it pauses during a dialogue.
        if (_rolling)
            GUtilCore.SetActive(Owner, "rolling_msg", !Moment.Holds(eMoment.Talk));
        if (MustWait)
            return;
        while (_waiting.TryDequeue(out var line))
            UINotify(line.Type, line.Text);
        if (!_rolling && (mRollingList.TryDequeue(out var text) || mRollingBottomList.TryDequeue(out text)))
            Roll(text);
    }

    IEnumerator Present(eNotifyType type, string value1, string value2)
    {
        yield return null;
        var (banner, seconds) = Fill(type, value1, value2);
        var go = _banner = banner == null ? null : GUtilCore.GetChild(Owner, banner);
        if (go != null)
        {
            go.SetActive(true);
            TweenAlpha.Begin(go, 0.15f, 1);
            yield return Wait.Seconds(seconds);
            TweenAlpha.Begin(go, Fade, 0);
            yield return Wait.Seconds(Fade + 0.2f);
            go.SetActive(false);
        }
        _presented = null;
        ScreenQueue.Run();
    }

    /// <summary>Fills the banner for a notice and returns its name and how long it stays.</summary>
    (string Banner, float Seconds) Fill(eNotifyType type, string value1, string value2)
    {
        switch (type)
        {
            case eNotifyType.LEVEL_UP:
                ShowWings(GUtilCore.GetChild(Owner, "spr_level_up"));
                SoundMgr.instance.PlaySoundEffect("UI_LevelUp");
                SonMgr.instance.RequestMarketReview(120);
                return ("spr_level_up", 2.5f);
            case eNotifyType.MASTERY_LEVEL_UP:
                GUtil.SetUILabelText(Owner, "spr_mastery_level_up/txt_level", GetCurrentMasteryLevel().ToString());
                SoundMgr.instance.PlaySoundEffect("UI_LevelUp");
                return ("spr_mastery_level_up", 1);
            case eNotifyType.NEW_SKILL
                when int.TryParse(value1, out var skillId) && GExcelTableMgr.SkillTable.GetData(skillId, out var skill):
                return News("spr_new_skill", "UI_Title_New_Skill", skill.Name, skill.IconAtlas, skill.IconSprite);
            case eNotifyType.NEW_UI
                when int.TryParse(value1, out var id) && GExcelTableMgr.UISubCategoryTable.GetData(id, out var category):
                var icon = GExcelTableMgr.UICategoryTable.TryGetData(category.UICategoryID);
                return News("spr_new_ui", "UI_Title_New_Ability", category.Name, icon?.IconAtlas, icon?.IconSprite);
            case eNotifyType.ACHIEVEMENT
                when value1.Split(',') is [var mission, var phase, _]
                    && int.TryParse(mission, out var missionId)
                    && int.TryParse(phase, out var index)
                    && GExcelTableMgr.MissionTable.GetData(missionId, out var row):
                GUtil.SetUILabelText(Owner, "spr_achievement/font_label", GetLanguageText("UI_Common_PopupMsg_Achievement_Complete"));
                GUtil.SetUILabelText(
                    Owner,
                    "spr_achievement/txt_achievement",
                    $"{GetLanguageText(row.Name)} {ChangeIntToRomanNumeric(index + 1)}"
                );
                GUtil.SetUISpriteAtlasSpr(Owner, "spr_achievement/spr_icon", row.IconAtlas, row.IconSprite);
                return ("spr_achievement", 1);
            case eNotifyType.FRIEND_POINT:
                FillFriendPoints(value1, value2);
                return ("spr_friend_point_ui", 1.5f);
            case eNotifyType.NOTIFY_MSG:
                GUtil.SetUILabelText(Owner, "spr_notify/txt_notify", value1);
                return ("spr_notify", 2.5f);
            case eNotifyType.ZONE:
                GUtil.SetUILabelText(Owner, "spr_zone/txt_zone", value1);
                return ("spr_zone", 2.5f);
            default:
                return default;
        }
    }

    void ShowWings(SceneObject banner)
    {
        if (mGoEffectLevelUpWing == null)
            mGoEffectLevelUpWing = SkillSlotButton.LoadEffect("levelupWing_VFX", banner);
        GUtil.SetUILabelText(mGoEffectLevelUpWing, "UI/Label", GetCurrentLevel().ToString());
        // Switched off and on to restart the effect.
        mGoEffectLevelUpWing.SetActive(false);
        mGoEffectLevelUpWing.SetActive(true);
    }

    /// <summary>Fills the banner for friend points, which I get when a friend logs in: some for each of my friends who is online.</summary>
    void FillFriendPoints(string charId, string count)
    {
        if (
            !long.TryParse(charId, out var id)
            || !int.TryParse(count, out var friends)
            || ConstSocial.GetFriendInfoByCharID(id) is not { } friend
        )
            return;
        var (points, name) = (
            friends * (int)ConstDataMgr.GetDesignerConfigValue("Friend_GiftAmount", 0),
            GUtilCore.Literal(friend.char_info?.char_name ?? "")
        );
        GUtil.SetUILabelText(Owner, "spr_friend_point_ui/txt_point", StringFormatKey("UI_Social_EventNotify_FriendPoint", points));
        GUtil.SetUILabelText(
            Owner,
            "spr_friend_point_ui/txt_desc",
            friends == 1
                ? StringFormatKey("UI_Social_FriendLogin_GiftReceived", name)
                : StringFormatKey("UI_Social_Login_GiftReceived", name, points)
        );
    }

    (string, float) News(string banner, string title, string name, string atlas, string sprite)
    {
        GUtil.SetUILabelText(Owner, banner + "/txt_title", GetLanguageText(title));
        GUtil.SetUILabelText(Owner, banner + "/txt_name", GetLanguageText(name));
        GUtil.SetUISpriteAtlasSpr(Owner, banner + "/spr_item", atlas, sprite);
        SoundMgr.instance.PlaySoundEffect("UI_NewInfo");
        return (banner, 1);
    }

    void Roll(string text)
    {
        var label = GUtilCore.GetChild<Label>(Owner, "rolling_msg/txt_msg");
        var strip = GUtilCore.GetChild<Widget>(Owner, "rolling_msg/spr_bg");
        if (label == null || strip == null)
            return;
        _rolling = true;
        GUtilCore.SetActive(Owner, "rolling_msg", true);
        label.Text = Regex.Replace(text, "\r\n|\r|\n", " ");
        var half = label.PrintedSize.X * 0.5f + strip.Width / 2;
        label.Transform.LocalPosition = new(half, label.Transform.LocalPosition.Y, 0);
        var way = TweenPosition.Begin(label.Owner, half > 444 ? half / 55.6f : 8, new(-half, label.Transform.LocalPosition.Y, 0));
        way.Easing = TweenEase.Linear;
        way.Ended.Set(() =>
        {
            _rolling = false;
            // The next rolling text shows the strip again.
            GUtilCore.SetActive(Owner, "rolling_msg", false);
        });
    }

    /// <summary>Shows the name of the zone once after each zone change.</summary>
    public void SceneChangeNotifyCheck()
    {
        var zone = GetCurrentZoneID();
        if (zone == mCheckZoneId)
            return;
        mCheckZoneId = zone;
        // Drop zone names that are still waiting: the hero has left those zones.
        ScreenQueue.Drop(static entry => entry is NotifyMsg { IsPlace: true });
        if (GExcelTableMgr.ZoneTable.GetData(zone, out var row))
            UINotify(eNotifyType.ZONE, GetLanguageText(row.Name));
    }
}

public enum eActionType
{
    None,
    Rolling_Normal,
    Rolling_WorldNotify,
}

public enum eNotifyType
{
    None,
    QUEST_COMPLETE,
    RANK_UP,
    LEVEL_UP,
    MASTERY_LEVEL_UP,
    NEW_COLLECTION,
    NEW_SKILL,
    NEW_UI,
    ACHIEVEMENT,
    FRIEND_POINT,
    NOTIFY_MSG,
    MISSION_MSG,
    ROLLING_MSG,
    SYSTEM_MSG,
    HUD_EXP,
    HUD_GOLD,
    HUD_ITEM,
    BANNER_MONEY_CANCEL_OK,
    BANNER_CANCEL_OK,
    BANNER_OK,
    BANNER_NOT_BTN,
    BATTLE_MSG,
    PK_MSG,
    ZONE,
    ROLLING_MSG_BOTTOM,
}
