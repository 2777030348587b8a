namespace Vandor.Client;

/// <summary>The button over something that can be gathered; while I work it fills.</summary>
public sealed class GatherMark : Component
{
    public enum eGatherType
    {
        Begin,
        Work,
        End,
    }

    const float mHeight = 1,
        baseDistance = 8;
    const int WidthNear = 80,
        HeightNear = 100;

    public Sprite spr_bg,
        spr_gauge;
    public Button button;

    float mDeltaTime,
        mTime,
        mRealTime;
    long mObjectID;
    int mEntityID;
    SceneObject mTarget;

    void ShowSpr(int entityId, eGatherType type)
    {
        if (!GExcelTableMgr.EntityGatherTable.GetData(entityId, out var row))
            return;
        GUtilCore.SetActive(spr_gauge, type != eGatherType.Begin);
        GUtil.SetUISpriteAtlasSpr(spr_bg, row.IconAtlas, GetSprBG(row.IconSprite, type));
        GUtil.SetUISpriteAtlasSpr(spr_gauge, row.IconAtlas, GetSprIcon(row.IconSprite));
    }

    static string GetSprBG(string iconSprite, eGatherType type) =>
        iconSprite switch
        {
            "06_gather_00" => type == eGatherType.Begin ? "06_gather_00" : "06_gather_01",
            "06_gather_10" => type == eGatherType.Begin ? "06_gather_10" : "06_gather_11",
            _ => type == eGatherType.Begin ? "06_gather_20" : "06_gather_21",
        };

    static string GetSprIcon(string iconSprite) =>
        iconSprite switch
        {
            "06_gather_00" => "06_gather_02",
            "06_gather_10" => "06_gather_12",
            _ => "06_gather_22",
        };

    public void ShowGather(SceneObject target, int entityId, long objectId, bool active)
    {
        mTarget = target;
        (mObjectID, mEntityID) = active ? (objectId, entityId) : (0, 0);
        Rest(entityId);
        Owner.SetActive(active);
        UpdatePosition();
    }

    void Rest(int entityId)
    {
        ShowSpr(entityId, eGatherType.Begin);
        (mDeltaTime, spr_gauge.Fill, button.Interactable) = (0, 0, true);
    }

    /// <summary>One thing at a time.</summary>
    [Callable]
    public void OnClick_GatherBtn()
    {
        if (ConstQuest.mGatherObjectID != mObjectID)
            ConstQuest.GatherCancel();
        button.Interactable = false;
        MainUI_QuestController.instance.SendBeginGather(mObjectID);
    }

    public void BeginGather(float time)
    {
        if (time <= 0)
            return;
        ShowSpr(mEntityID, eGatherType.Work);
        (mDeltaTime, mTime, mRealTime) = (time, time, Clock.Time);
        (spr_gauge.Fill, button.Interactable) = (0, false);
    }

    public void GatherCancel()
    {
        GLog.Log("============== GatherCancel");
        ConstQuest.mGatherObjectID = 0;
        Rest(mEntityID);
    }

    protected override void OnLateUpdate()
    {
        if (mTarget == null || !NetObjectMgr.instance.IsValidData(mObjectID))
        {
            if (GetCurrentPlayer() == null)
                return;
            if (mDeltaTime > 0 && GetCurrentPlayer().IsState_Gather())
            {
                GameMsgCore.instance.Show_GameMsgNotice(GetLanguageText("SVR_ERROR_CHAR_NO_GATHER"));
                ConstQuest.mGatherObjectID = 0;
                GetCurrentPlayer().MyPlayerController.PlayState_Idle();
            }
            EndGather(false);
            return;
        }
        UpdatePosition();
        if (mDeltaTime <= 0)
            return;
        mDeltaTime = mRealTime + mTime - Clock.Time;
        if (mDeltaTime <= 0)
            EndGather(true);
        else
            spr_gauge.Fill = 1 - mDeltaTime / mTime;
    }

    void EndGather(bool completed)
    {
        GLog.Log("============== EndGather");
        if (completed)
        {
            if (AutoPlayMgr.instance.IsAutoMode() && !IsNowGatherQuest())
                MainUI_QuestController.instance.CancelGather();
            else
                MainUI_QuestController.instance.SendEndGather();
        }
        (mDeltaTime, mTime, mRealTime, mTarget, spr_gauge.Fill) = (0, 0, 0, null, 0);
        ConstQuest.mDicShowGatherMark.Remove(mObjectID);
        SpawnerMgr.DeSpawn(Owner);
    }

    /// <summary>What only grows for quests is left alone when none asks for it. The last one of a quest sends nobody on to another.</summary>
    bool IsNowGatherQuest()
    {
        if (GExcelTableMgr.EntityGatherTable.TryGetData(mEntityID) is not { } gather)
            return false;
        if (gather.IsActivateOnQuest == 0)
            return true;
        foreach (var info in ConstQuest.GetProgressQuestList())
        {
            if (
                GExcelTableMgr.QuestObjectiveTable.TryGetData(info.quest_id, info.quest_objective_index)
                    is not { QuestObjectiveType: (int)eQuestObjectiveType.GatherObject } row
                || row.ParameterValue2 != mEntityID
            )
                continue;
            if (info.quest_objective_value >= row.ObjectiveValue - 1)
                AutoPlayMgr.instance.SetAutoMode(eAutoMode.None);
            return true;
        }
        return false;
    }

    /// <summary>Over its thing, smaller from afar.</summary>
    void UpdatePosition()
    {
        var camera = Camera.Main;
        if (camera == null || mTarget == null)
            return;
        var thing = mTarget.Transform.Position;
        var near = baseDistance / Math.Max(1, Vector3.Distance(camera.Transform.Position, thing));
        (spr_bg.Width, spr_bg.Height) = (spr_gauge.Width, spr_gauge.Height) = ((int)(near * WidthNear), (int)(near * HeightNear));
        WorldUI.Project(thing + new Vector3(0, mHeight, 0), out var place);
        Transform.Position = place;
    }
}
