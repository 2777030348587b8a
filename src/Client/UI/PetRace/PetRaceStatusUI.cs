namespace Vandor.Client;

/// <summary>The race on the main screen: the round, and the six in their present order.</summary>
public sealed class PetRaceStatusUI : Component
{
    public Label lbl_lap;
    public SceneObject ranks;

    static PetRaceStatusUI _Instance;

    static void ResetStatics() => _Instance = null;

    readonly List<PetRaceRunner> _shown = [];
    bool _bIsRunning;

    protected override void OnCreated()
    {
        _Instance = this;
        InitTotalUI();
    }

    static bool Found(out PetRaceStatusUI found) => (found = _Instance) != null;

    public static void SetLapStatus(int curLap, int maxLap)
    {
        if (!Found(out var panel))
            return;
        panel.lbl_lap.Owner.SetActive(true);
        panel.lbl_lap.Text = $"Lap {curLap} / {maxLap}";
        panel._bIsRunning = true;
    }

    public static void SetRankStatus(List<PetRaceRunner> sorted)
    {
        if (!Found(out var panel))
            return;
        var slots = panel.ranks.Transform;
        for (var i = 0; i < slots.ChildCount; i++)
        {
            var runner = i < sorted.Count ? sorted[i] : null;
            if (i < panel._shown.Count && ReferenceEquals(panel._shown[i], runner))
                continue;
            Show(slots.GetChild(i).Owner, runner);
        }
        panel._shown.Clear();
        panel._shown.AddRange(sorted);
        panel._bIsRunning |= sorted.Count > 0;
    }

    static void Show(SceneObject slot, PetRaceRunner runner)
    {
        var row = runner == null ? null : ConstPetRace.GetParticipationDataByEntityId(runner.entityId);
        slot.SetActive(row is not null);
        if (row is null)
            return;
        GUtilCore.SetActive(slot, "bg_my_bet", runner.bMyBet);
        GUtilCore.SetActive(slot, "bg_not", !runner.bMyBet);
        GUtil.SetUILabelText(slot, "lbl_name", GetLanguageText(row.Name));
        GUtil.SetUISpriteAtlasSpr(slot, "spr_pet", row.IconAtlas, row.IconSprite);
    }

    public static void Clear()
    {
        if (Found(out var panel) && panel._bIsRunning)
            panel.InitTotalUI();
    }

    void InitTotalUI()
    {
        lbl_lap.Owner.SetActive(false);
        foreach (var slot in ranks.Transform.Children)
            slot.Owner.SetActive(false);
        _shown.Clear();
        _bIsRunning = false;
    }
}

/// <summary>Tells by the waypoints of a track in which round a runner is; the screen shows the leader's.</summary>
public sealed class PetRaceLabChecker : Component
{
    static int curMax = -1;

    static void ResetStatics() => curMax = -1;

    /// <summary>Where each round begins.</summary>
    [Field]
    public int[] iWayPointLap = [];

    public static void InitCount() => curMax = -1;

    public void Pass(int waypoint)
    {
        var lap = Math.Max(0, Array.FindLastIndex(iWayPointLap, mark => mark <= waypoint)) + 1;
        if (lap <= curMax)
            return;
        curMax = lap;
        PetRaceStatusUI.SetLapStatus(Math.Min(lap, PetRaceMgr._MaxLabCount), PetRaceMgr._MaxLabCount);
    }
}

/// <summary>The place of a runner, over its head.</summary>
[UpdateOrder(100)]
public sealed class PetRaceRankHUD : Component
{
    static readonly Vector3 yAxisAddition = new(0, 1, 0);

    public Sprite spr_rank;
    public Label txt_rank;

    Transform mTargetTrans;
    int _shown = -1;

    /// <summary>Null where nothing can be shown over the world.</summary>
    public static PetRaceRankHUD Spawn()
    {
        if (UISpawn.instance == null || !Resources.Load<SceneObject>("ingameui", "PetRaceRankHUD").Is(out var template))
            return null;
        var made = GUtilCore.NewPrefabGameObj(template, UISpawn.instance._sundryRoot, "PetRaceRankHUD");
        made.SetActive(false);
        return made.Get<PetRaceRankHUD>();
    }

    public void SetTarget(Transform target) => mTargetTrans = target;

    public void SetRank(int rIdx)
    {
        Owner.SetActive(true);
        if (rIdx == _shown)
            return;
        _shown = rIdx;
        spr_rank.SpriteName = GetRankSpriteName(rIdx);
        txt_rank.Text = $"{rIdx + 1}";
    }

    public static string GetRankSpriteName(int rIdx) => rIdx is >= 0 and < 6 ? $"00_spr_rank_{rIdx + 1:D2}_bg" : $"{rIdx}";

    protected override void OnLateUpdate()
    {
        if (mTargetTrans != null)
            Transform.Position = WorldUI.Project(mTargetTrans.Position + yAxisAddition, out var place) ? place : TEMP_SPAWN_POS;
    }
}
