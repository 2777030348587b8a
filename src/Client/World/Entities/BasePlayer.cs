namespace Vandor.Client;

/// <summary>A player's character: mine, or another's in view.</summary>
public sealed class BasePlayer : BaseAIEntity
{
    public ModelObj _modelObj { get; private set; }
    public NetPlayerInfo mNetPlayerInfo { get; private set; } = new();
    public List<ITEM_INFO> mEquipItemList { get; } = [];
    public List<ITEM_INFO> mCostumeItemList { get; } = [];
    public bool IsMyAvatar { get; private set; }

    protected override bool VanishesAfterDeath => false;
    protected override string RunState(float speed) => speed > 6 ? "FastRun" : InFight ? "BattleRun" : "Run";

    public void SetupMine(FullCharInfo info)
    {
        IsMyAvatar = true;
        (mNetObjectInfo, mNetPlayerInfo) = (info._MyNetObjectInfo, info._MyNetPlayerInfo);
        Owner.Tag = "Player";
    }

    public void SetupOther(CHAR_SYNC_INFO info)
    {
        mNetObjectInfo.SetClassId(info.char_essential_info.class_id);
        mNetObjectInfo.Get_CHAR_GRADE_INFO(info.char_grade_info);
        mNetObjectInfo.AddStatInfoList(info.stat_info);
        mNetPlayerInfo.SetCharId(info.char_essential_info.char_id);
        mNetPlayerInfo._modelCustomSet.Set(info.char_essential_info.head_type, info.option_hide_helm, info.option_hide_wing, info.option_hide_costume, info.option_hide_costume_back);
        mEquipItemList.Refill(info.equipment_item_info);
        mCostumeItemList.Refill(info.costume_item_info);
    }

    bool _running;

    /// <summary>Runs by keys, without a path.</summary>
    public void Run(Vector3 direction)
    {
        _running = direction.LengthSquared() > 0;
        if (_running) TurnTo(ConstUtil.GetRotationY(direction));
    }

    protected override bool IsOnFoot => _running || base.IsOnFoot;

    /// <summary>Puts on what he wears now.</summary>
    public void RefreshModel()
    {
        _modelObj = Owner.GetOrAdd<ModelObj>();
        if (IsMyAvatar)
        {
            mEquipItemList.Refill(ConstUtil.GetMyCharInfo()._equipItemList);
            mCostumeItemList.Refill(ConstUtil.GetMyCharInfo()._costumeItemList);
        }
        var classId = mNetObjectInfo._classId;
        _modelObj.LoadCharModel(classId, ConstModelObj.NewPartFullSet(classId, mEquipItemList, new List<int>(), mNetPlayerInfo._modelCustomSet, mCostumeItemList, false));
        mAnimator = _modelObj.mAniModel;
        ForgetRenderers();
        if (mIsOptionShowOffEntity) Show(0);
    }

    /// <summary>There are more players than I want to see.</summary>
    public bool mIsOptionShowOffEntity { get; private set; }

    public void SetOptionShowOffPlayer(bool off)
    {
        if (mIsOptionShowOffEntity == off) return;
        mIsOptionShowOffEntity = off;
        StopRoutine(nameof(FadeTo));
        StartRoutine(FadeTo(off ? 0 : 1));
    }

    IEnumerator FadeTo(float end)
    {
        for (var t = 0f; t < 1; t += Clock.Delta / 0.5f)
        {
            Show(Maths.Lerp(1 - end, end, t));
            yield return null;
        }
        Show(end);
    }
}
