namespace Vandor.Client;

/// <summary>The place of a runner, over its head.</summary>
[UpdateOrder(100)]
public sealed class PetRaceRankHUD : Component
{
    static readonly Vector3 yAxisAddition = new(0, 1, 0);

    public Sprite spr_rank;
    public Label txt_rank;

    Transform mTargetTrans;
    int _shown = -1;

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
            Transform.Position = Screen.Project(mTargetTrans.Position + yAxisAddition, out var place) ? place : TEMP_SPAWN_POS;
    }
}

public partial interface IScreen
{
    /// <summary>Null where nothing can be shown over the world.</summary>
    PetRaceRankHUD MakeRankMark();

    /// <summary>Where a point of the world is seen; false when it isn't in the picture.</summary>
    bool Project(Vector3 point, out Vector3 place);
}
