/*
 * Decides about twice a second whether an NPC carries a quest mark and in which color.
 * SetFollowQuestMark records a quest for the NPC and leaves the mark hidden; OnUpdate then runs
 * EntityCheck, which compares the recorded quests with the hero's progress, shows or hides the
 * mark and colors it. OnLateUpdate keeps the shown mark above the NPC's head. A main quest's mark
 * also borrows a DialogMark from the spawn pool, which ShowDialogMark gives back when the mark is
 * hidden or disabled.
 */
namespace Vandor.Client;

/// <summary>Component for the exclamation mark above an NPC: yellow for the main quest, green for a side quest on offer.</summary>
public sealed class QuestMark : Component
{
    public sealed class QuestMarkInfo
    {
        public QUEST_CATEGORY mQuestCategory;
        public int mQuestId,
            mObjectiveIndex;
    }

    const float CheckEvery = 0.5f,
        AboveName = 0.7f,
        BeforeTheEye = 6;

    static readonly Color mColorYellow = Color.FromBytes(231, 136, 34),
        mColorGreen = Color.FromBytes(96, 214, 0),
        mGlowMain = Color.FromBytes(0x63, 0x2f, 0x2f),
        mGlowSub = Color.FromBytes(0x29, 0x49, 0x3b);

    /// <summary>
    /// SetFollowQuestMark updates an existing entry instead of adding a second one for the same
    /// quest, so removing the first match in Clear is enough.
    /// </summary>
    public readonly List<QuestMarkInfo> mQuestMarkInfoList = [];
    SceneObject mGo,
        mExclamationMark;
    MeshRenderer mMaterial;
    ShaderGlowBlingBling mGlow;
    TData_DisposeNPC mNPC;
    DialogMark mDialogMark;
    float mTmCur;

    /// <summary>Whether the mark is shown for the main quest.</summary>
    public bool IsMain { get; private set; }
    public bool IsShown => mExclamationMark != null && mExclamationMark.Active;

    protected override void OnCreated() => CreateUI();

    /// <summary>
    /// The icon is a separate pooled object, so it is handed back here; disabling this component
    /// alone would leave it spawned.
    /// </summary>
    protected override void OnDisabled() => ShowDialogMark(false);

    protected override void OnDestroyed() => mQuestMarkInfoList.Clear();

    public void CreateUI()
    {
        // Both OnCreated and SetFollowQuestMark call this, so whichever comes second finds mGo set
        // and returns.
        if (mGo != null)
            return;
        mGo = Owner;
        mExclamationMark = GUtilCore.TryGetChild(mGo, "Exclamationmark");
        mMaterial = mExclamationMark == null ? null : mExclamationMark.Get<MeshRenderer>();
        mGlow = mExclamationMark == null ? null : mExclamationMark.Get<ShaderGlowBlingBling>();
    }

    static bool IsPictured => !Moment.Allows(eAllowed.Marks);

    protected override void OnUpdate()
    {
        mTmCur += Clock.Delta;
        // When a cutscene begins, the mark is hidden at once, not only at the next check.
        if (mTmCur < CheckEvery && !(IsShown && IsPictured))
            return;
        mTmCur = 0;
        EntityCheck();
    }

    protected override void OnLateUpdate()
    {
        // EntityCheck shows the mark only with an NPC set, so IsShown is tested before mNPC is
        // read.
        if (IsShown && (mNPC.Placed as BaseEntity).Is(out BaseEntity npc))
            Transform.Position = npc.HeadPos + new Vector3(0, WorldUI.HeightAbovePlate(npc.HeadPos, AboveName), 0);
    }

    public void SetFollowQuestMark(QUEST_CATEGORY category, TData_DisposeNPC npc, int questId, int objectiveIndex)
    {
        CreateUI();
        mNPC = npc;
        Transform.Position = npc.Position + new Vector3(0, 2, 0);
        var info = mQuestMarkInfoList.Find(entry => entry.mQuestId == questId);
        if (info == null)
            mQuestMarkInfoList.Add(info = new() { mQuestId = questId });
        (info.mQuestCategory, info.mObjectiveIndex) = (category, objectiveIndex);
        // Stays hidden until the next EntityCheck has judged the new entry.
        SetIsHaveQuest(false);
    }

    public bool IsHaveQuestMarkInfo(int questId) => mQuestMarkInfoList.Exists(entry => entry.mQuestId == questId);

    public void Clear(int questId) => mQuestMarkInfoList.RemoveFirst(entry => entry.mQuestId == questId);

    public void Clear() => mQuestMarkInfoList.Clear();

    void EntityCheck()
    {
        var main = ConstQuest.GetMainQuestProgressInfo();
        // The objective index must match as well: an entry recorded for step 1 stops counting once
        // the main quest is at step 2.
        IsMain =
            main != null
            && main.quest_progress_type != QUEST_PROGRESS_TYPE.FINISHED
            && ConstQuest.IsQuestLevel(main.quest_id)
            && mQuestMarkInfoList.Exists(entry =>
                entry.mQuestCategory == QUEST_CATEGORY.MAIN
                && entry.mQuestId == main.quest_id
                && entry.mObjectiveIndex == main.quest_objective_index
            );
        // Side quests ignore the objective index; one counts only while IsSubQuestCheck and
        // HasRoomFor both accept its table row.
        var has =
            IsMain
            || mQuestMarkInfoList.Exists(static entry =>
                entry.mQuestCategory == QUEST_CATEGORY.SUB
                && GExcelTableMgr.QuestSubTable.TryGetData(entry.mQuestId) is { } row
                && ConstQuest.IsSubQuestCheck(row, false)
                && ConstQuest.HasRoomFor(row)
            );
        SetIsHaveQuest(has && mNPC is { IsVisible: true } && !IsPictured);
        // Must follow SetIsHaveQuest, because IsShown reads the state just set. IsMain alone is
        // not enough, as it can be true while the NPC is invisible.
        ShowDialogMark(IsShown && IsMain);
        if (!IsShown || mMaterial == null || mMaterial.Material is not { } material)
            return;
        // Hide the mark close to the camera, where it would cover half the screen.
        material.SetFloat("_From", BeforeTheEye);
        material.SetColor("_DiffuseColor", IsMain ? mColorYellow : mColorGreen);
        if (mGlow != null)
            mGlow.StartColor = IsMain ? mGlowMain : mGlowSub;
    }

    /// <summary>Adds an icon to the main quest's mark that can be clicked from a distance.</summary>
    void ShowDialogMark(bool shown)
    {
        // Nothing to do when the icon already matches. After a failed spawn mDialogMark is null,
        // so the next check tries again.
        if (shown == (mDialogMark != null))
            return;
        if (!shown)
            SpawnerMgr.DeSpawn(mDialogMark.Owner);
        mDialogMark =
            shown && SpawnerMgr.instance.Spawn(nameof(eSpawnPoolType.UI_DialogMark), TEMP_SPAWN_POS).Is(out var made)
                ? made.Get<DialogMark>()
                : null;
        if (mDialogMark != null)
            mDialogMark.ShowDialogMark(mExclamationMark, mNPC.EntityID, mNPC.DisposeID);
    }

    void SetIsHaveQuest(bool isHaveQuest)
    {
        if (mExclamationMark != null)
            mExclamationMark.SetActive(isHaveQuest);
    }
}
