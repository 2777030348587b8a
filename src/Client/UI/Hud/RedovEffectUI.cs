namespace Vandor.Client;

/// <summary>Combo counter: the number of hits in a row and the damage bonus that they give.</summary>
public sealed class RedovEffectUI : Component
{
    const float REDOV_TIME_MAX = 3,
        Move = 0.1f;
    const int Least = 2;
    static readonly Vector3 BACK_POS_FROM = new(400, 0, 0),
        REDOV_NUM_SCALE = new(2);

    public SceneObject back;
    public Sprite spr_time;
    public Label txt_bonus,
        txt_number;

    float mTmLife;

    public void ShowRedovEffectUI(int nRedov)
    {
        if (nRedov < Least || ConstDungeon.GetDungeonInstanceType(GetCurrentZoneID()) == eInstanceType.BattleField)
        {
            back.SetActive(false);
            return;
        }
        if (!back.Active)
        {
            back.SetActive(true);
            back.Transform.LocalPosition = BACK_POS_FROM;
        }
        mTmLife = REDOV_TIME_MAX;
        // The first hits of a combo give no bonus.
        txt_bonus.Text = GetCurrentBuffStatValue_fromRedov(nRedov) is > 0 and var bonus
            ? $"{GetLanguageText("Stat_Damage")} +{bonus:0}%"
            : "";
        txt_number.Text = nRedov.ToString();
        back.Get<SimpleTweenMove>().TweenMoveLocal(default, Move);
        txt_number.Get<SimpleTweenScale>().TweenScale(Vector3.One, REDOV_NUM_SCALE, Move);
    }

    /// <summary>Damage bonus in percent for a number of hits in a row. The highest table row below that number counts.</summary>
    public static float GetCurrentBuffStatValue_fromRedov(int nRedov)
    {
        var effect = 0;
        foreach (var row in GExcelTableMgr.RedovStatusEffectTable.arrayData)
            if (row.RedovCount < nRedov)
                effect = row.StatusEffectID;
        return (GExcelTableMgr.StatusEffectStatTable.TryGetData(effect, (int)STAT_TYPE.DamageRate)?.StatValue ?? 0) * 100;
    }

    protected override void OnUpdate()
    {
        if (!back.Active)
            return;
        mTmLife -= Clock.Delta;
        spr_time.Fill = Math.Max(0, mTmLife / REDOV_TIME_MAX);
        if (mTmLife <= 0)
            back.SetActive(false);
    }
}
