/*
 * Shows the score strip only in a war zone, and there polls the time and score on each update,
 * rewriting a text just when its value differs from the one last shown. The _shown fields and
 * _arrowsOf hold that memory. The two click handlers each toggle one popup and close the other
 * first.
 */
namespace Vandor.Client;

/// <summary>Panel on the main screen during a guild war: the score of both sides, the score that wins, and the time left.</summary>
public sealed class MainUI_GuildWarScore : Component
{
    public SceneObject strip;
    public Label txt_left_score,
        txt_right_score,
        txt_finished_time,
        txt_target_point;

    /// <summary>
    /// Starting at -1, the shown time and score differ from a first value of 0, so that it is
    /// drawn, too. Team 0 stands for no team.
    /// </summary>
    int _arrowsOf,
        _shownTime = -1;
    (int, int) _shownScore = (-1, -1);

    public static MainUI_GuildWarScore instance { get; private set; }

    protected override void OnCreated()
    {
        instance = this;
        txt_target_point.Text = ((int)ConstDataMgr.GetDesignerConfigValue("GuildWarfare_Goal_Score", 0f)).ToString();
    }

    protected override void OnDestroyed()
    {
        // A newer panel may already have taken the place, so only the current one clears it.
        if (ReferenceEquals(instance, this))
            instance = null;
    }

    protected override void OnUpdate()
    {
        strip.SetActive(ConstUtil.IsGuildWarZone());
        // Outside the zone the team falls back to 0, so that entering again counts as a change and
        // sets the arrows anew.
        var team = strip.Active && GetCurrentPlayer().Is(out var me) ? me._teamId : 0;
        if (team != _arrowsOf)
            ShowArrows(_arrowsOf = team);
        if (!strip.Active)
            return;
        if (MyDungeon.RemainTime != _shownTime)
            SetGuildWarTime(MyDungeon.RemainTime);
        if (_shownScore != (ConstGuild.iGuildWarScore_Building_My, ConstGuild.iGuildWarScore_Building_Enemy))
            Refresh();
    }

    /// <summary>The zone has a set of arrows for each team, which point to the other team; shows those of mine.</summary>
    static void ShowArrows(int team)
    {
        if (team == 0 || !SceneObject.FindTagged("CullRoot").Is(out var level))
            return;
        if (level.Find("Common_GuildWarfare_Arrow_A").Is(out var first))
            first.SetActive(team == 1);
        // Any team but 0 and 1 gets set B; for team 2, A goes off and B on.
        if (level.Find("Common_GuildWarfare_Arrow_B").Is(out var second))
            second.SetActive(team != 1);
    }

    void Refresh()
    {
        _shownScore = (ConstGuild.iGuildWarScore_Building_My, ConstGuild.iGuildWarScore_Building_Enemy);
        (txt_left_score.Text, txt_right_score.Text) = (_shownScore.Item1.ToString(), _shownScore.Item2.ToString());
    }

    void SetGuildWarTime(int seconds)
    {
        _shownTime = seconds;
        txt_finished_time.Text = GUtilCore.GetTimeStringMMSS(seconds);
    }

    [Callable]
    public void OnClick_GuildWarScore()
    {
        PopupGuildWarRank.Close();
        if (PopupGuildWarBuildingInfo.IsOpen)
            PopupGuildWarBuildingInfo.Close();
        else
            PopupGuildWarBuildingInfo.Open();
    }

    [Callable]
    public void OnClick_GuildWarRank()
    {
        PopupGuildWarBuildingInfo.Close();
        if (PopupGuildWarRank.IsOpen)
            PopupGuildWarRank.Close();
        else
            PopupGuildWarRank.Open();
    }
}
