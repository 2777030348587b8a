/*
 * Follows one gatherable object with a button that starts the gathering and shows its progress.
 * ShowGather binds the mark to an object. From then on OnLateUpdate places it, asks Gathering for
 * the progress and changes the sprites when work begins or stops. A negative progress means that
 * nobody is working on the object here, and zero already counts as work.
 */
namespace Vandor.Client;

/// <summary>Button above an object that can be gathered. It fills up while my hero is gathering.</summary>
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

    /// <summary>
    /// Which set of sprites was chosen last. Comparing with it keeps ShowSpr from running in each
    /// frame.
    /// </summary>
    bool _works;
    long mObjectID;
    int mEntityID;
    SceneObject mTarget;

    void ShowSpr(int entityId, eGatherType type)
    {
        // Without a table row the sprites stay as they were.
        if (!GExcelTableMgr.EntityGatherTable.GetData(entityId, out var row))
            return;
        GUtilCore.SetActive(spr_gauge, type != eGatherType.Begin);
        GUtil.SetUISpriteAtlasSpr(spr_bg, row.IconAtlas, GetSprBG(row.IconSprite, type));
        GUtil.SetUISpriteAtlasSpr(spr_gauge, row.IconAtlas, GetSprIcon(row.IconSprite));
    }

    /// <summary>
    /// Picks the background by the icon's family: "06_gather_10" stays as it is before work and
    /// becomes "06_gather_11" afterwards. An unknown icon gets the "06_gather_20" family.
    /// </summary>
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

    public void ShowGather(SceneObject target, int entityId, long objectId)
    {
        (mTarget, mObjectID, mEntityID) = (target, objectId, entityId);
        // Needs mEntityID from the line above. It also clears the working look that an earlier
        // object may have left on this mark.
        ShowWork(-1);
        Owner.SetActive(true);
        UpdatePosition();
    }

    void ShowWork(float progress)
    {
        ShowSpr(mEntityID, progress < 0 ? eGatherType.Begin : eGatherType.Work);
        _works = progress >= 0;
    }

    [Callable]
    public void OnClick_GatherBtn()
    {
        // Auto play would lead my hero away before the server has answered. A click on the object itself ends it, too.
        if (AutoPlayMgr.instance.IsAutoMode())
            Nearby.Approach(NetObjectMgr.instance.FindEntityFromAllObjects(mObjectID));
        else
            Gathering.SendBeginGather(mObjectID);
    }

    protected override void OnLateUpdate()
    {
        // Once the object is gone the mark only reports its id as left, and skips the drawing that
        // would need the target.
        if (mTarget == null || !NetObjectMgr.instance.IsValidData(mObjectID))
        {
            Gathering.ShowGatherExitEvent(mObjectID);
            return;
        }
        UpdatePosition();
        var progress = Gathering.ProgressOf(mObjectID);
        if (progress >= 0 != _works)
            ShowWork(progress);
        // No second request can be clicked while this very object is the one being gathered.
        button.Interactable = ConstQuest.mGatherObjectID != mObjectID;
        spr_gauge.Fill = progress < 0 ? 0 : progress;
    }

    /// <summary>Places the button above the object, and makes it smaller with distance.</summary>
    void UpdatePosition()
    {
        var camera = Camera.Main;
        if (camera == null || mTarget == null)
            return;
        var thing = mTarget.Transform.Position;
        // At distance 8 the factor is 1 and the button 80 by 100, at 16 it is 40 by 50. The lower
        // bound of 1 avoids a division by zero and caps the factor at 8.
        var near = baseDistance / Math.Max(1, Vector3.Distance(camera.Transform.Position, thing));
        (spr_bg.Width, spr_bg.Height) = (spr_gauge.Width, spr_gauge.Height) = ((int)(near * WidthNear), (int)(near * HeightNear));
        WorldUI.Project(thing + new Vector3(0, mHeight, 0), out var place);
        Transform.Position = place;
    }
}
