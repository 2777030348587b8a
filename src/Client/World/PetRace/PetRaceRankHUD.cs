namespace Vandor.Client;

/// <summary>Widget that shows a runner's rank above its head.</summary>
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
    /// <summary>Creates the widget for a runner's rank. Null if widgets can't be shown in the world.</summary>
    PetRaceRankHUD MakeRankMark();

    /// <summary>Gets the position of a world point on the screen. Returns false if the point isn't visible.</summary>
    bool Project(Vector3 point, out Vector3 place);
}
