/*
 * Draws my hero, his path, its goal and his party members on a zone's map. OnUpdate moves the hero
 * and path first, then the party. Both parts turn world positions into map positions with the
 * centre and scale of the parent ZoneMapController. Sprites for path and party are created on
 * demand, kept in lists and hidden when not needed, so these lists only grow.
 */
namespace Vandor.Client;

/// <summary>Component of a zone's map that shows my hero, his path and his party members.</summary>
public sealed class MinimapMyFieldMark : Component
{
    /// <summary>
    /// Serves as the width of a path piece, the unit of its length and the shortest length that is
    /// drawn. FirstLines is only the initial stock; longer paths get more sprites later.
    /// </summary>
    const int LINE_HEIGHT = 7,
        FirstLines = 50;
    /// <summary>
    /// The mark lives for 2 in the unit of Clock.Delta, and NogoalFade is the last part of that
    /// time, not an addition to it.
    /// </summary>
    const float NogoalLife = 2,
        NogoalFade = 0.5f;
    /// <summary>
    /// Stands for "no point held over". Negative infinity equals itself, which NaN would not, so
    /// the comparisons with == work, and no finite map position can be mistaken for it.
    /// </summary>
    static readonly Vector3 None = new(float.NegativeInfinity);

    public SceneObject mGoMarkMe,
        mMarkGoal,
        mGoPathLineList,
        mGoPartyMembers;
    public Sprite mMarkNogoal;

    readonly List<Sprite> mPathLineSprList = [];
    readonly List<MinimapFieldMark> mPartyMembers = [];
    readonly List<Vector4> _names = [];
    ZoneMapController mZoneMapController;
    Vector3 skipOldPoint = None;
    float tmLifeNogoal;
    bool mIsShowNavPath;

    public Transform _markMe => mGoMarkMe == null ? null : mGoMarkMe.Transform;
    public bool _isNavRun => MyNavMgr.instance.isNavRun;

    protected override void OnCreated()
    {
        mZoneMapController = GetInParents<ZoneMapController>(inactive: true);
        AllocateLineSprite(FirstLines);
        ShowNavPath(false);
    }

    public void Show(bool bShow)
    {
        Owner.SetActive(bShow);
        ShowNavPath(bShow && _isNavRun);
    }

    /// <summary>
    /// Besides path and goal this resets the mark for an unreachable point, so starting or ending a
    /// walk removes that mark before its time is up.
    /// </summary>
    public void ShowNavPath(bool bShow)
    {
        GUtilCore.TrySetActive(mMarkGoal, bShow);
        GUtilCore.TrySetActive(mGoPathLineList, bShow);
        if (mMarkNogoal != null)
            mMarkNogoal.Owner.SetActive(false);
        (tmLifeNogoal, mIsShowNavPath) = (0, bShow);
    }

    /// <summary>Marks a point that can't be reached.</summary>
    public void ShowNogoal(Vector3 posWorld)
    {
        if (mMarkNogoal == null)
            return;
        mMarkNogoal.Owner.SetActive(true);
        mMarkNogoal.Transform.LocalPosition = WorldPosToMapPos(posWorld);
        (mMarkNogoal.Alpha, tmLifeNogoal) = (1, NogoalLife);
    }

    /// <summary>
    /// Without a controller the centre is the origin and the scale 1, so conversions still give a
    /// result.
    /// </summary>
    public void GetMapCenterPosRate(ref Vector3 mapCenterPos, ref float mapSizeRate) =>
        (mapCenterPos, mapSizeRate) =
            mZoneMapController == null ? (default, 1) : (mZoneMapController._mapCenterPos, mZoneMapController._mapSizeRate);

    (Vector3 Center, float Rate) Measures
    {
        get
        {
            var (center, rate) = (default(Vector3), 1f);
            GetMapCenterPosRate(ref center, ref rate);
            return (center, rate);
        }
    }

    public Vector3 WorldPosToMapPos(Vector3 posWorld) => ConstMinimap.Convert_WorldPosToMapPos(posWorld, Measures.Center, Measures.Rate);

    public Vector3 MapPosToWorldPos(Vector3 ptMap) => ConstMinimap.Convert_MapPosToWorldPos(ptMap, Measures.Center, Measures.Rate);

    public int GetCurrentMinimapZoneId() => mZoneMapController == null ? 0 : mZoneMapController._zoneId;

    protected override void OnUpdate()
    {
        ShowMeAndMyWay();
        ShowParty();
    }

    void ShowMeAndMyWay()
    {
        var me = GetCurrentPlayer();
        // Without a player the countdown of the unreachable mark stands still too, because it
        // comes further down.
        if (me == null)
            return;
        if (_isNavRun)
        {
            // Called only when the state changes. A call with each update would hide a mark set by
            // ShowNogoal at once.
            if (!mIsShowNavPath)
                ShowNavPath(true);
            // A path needs two points for one piece. With fewer, the pieces drawn before stay as
            // they are.
            List<Vector3> way = null;
            me.MyPlayerController.MyNavAgentController.GetWayPointList(ref way);
            if (way is { Count: >= 2 })
                DrawNavPathLine(way);
        }
        else if (mIsShowNavPath)
            ShowNavPath(false);
        if (mGoMarkMe != null)
            (mGoMarkMe.Transform.LocalPosition, mGoMarkMe.Transform.LocalEuler) = (WorldPosToMapPos(me.Pos), new(0, 0, -me.RotationAngle));
        if (tmLifeNogoal <= 0)
            return;
        tmLifeNogoal -= Clock.Delta;
        // Full strength lasts until 0.5 is left, then alpha falls in proportion: with 0.25 left it
        // is 0.25 / 0.5 = 0.5.
        if (tmLifeNogoal < NogoalFade && mMarkNogoal != null)
            if (tmLifeNogoal < 0)
                mMarkNogoal.Owner.SetActive(false);
            else
                mMarkNogoal.Alpha = tmLifeNogoal / NogoalFade;
    }

    // ---- The path. Pieces have a multiple of a fixed length; a shorter piece is joined to the next one.

    void DrawNavPathLine(List<Vector3> lstPos)
    {
        // A path of n points has n - 1 pieces: 4 points use sprites 0 to 2, and those from 3 on
        // are hidden.
        var last = lstPos.Count - 1;
        AllocateLineSprite(last);
        for (var i = last; i < mPathLineSprList.Count; i++)
            mPathLineSprList[i].Owner.SetActive(false);
        // A point left from the previous drawing would otherwise become the start of this path's
        // first piece.
        skipOldPoint = None;
        // Sprites can be too few if the prefab could not be created; the check keeps the index
        // within the list. Pieces are laid from the goal back to the hero, so a short remainder is
        // left out at the hero's end.
        if (mPathLineSprList.Count >= last)
            for (var i = last - 1; i >= 0; i--)
                SetNavPathLineSprite(mPathLineSprList[i], WorldPosToMapPos(lstPos[i + 1]), WorldPosToMapPos(lstPos[i]));
        if (mMarkGoal != null)
            mMarkGoal.Transform.LocalPosition = WorldPosToMapPos(lstPos[last]);
    }

    void SetNavPathLineSprite(Sprite sprLine, Vector3 ptInMap0, Vector3 ptInMap1)
    {
        // Starts where a skipped piece began, so that its stretch is covered by this one. With
        // pieces of 4 and 10 in one direction, the first is hidden and the second is measured as
        // 14 from the first one's start.
        var start = skipOldPoint == None ? ptInMap0 : skipOldPoint;
        skipOldPoint = None;
        var way = ptInMap1 - start;
        // The fraction is cut off, and the height is then rounded down to a multiple of 7: a
        // length of 23.8 becomes 23 and then 21. The angle is reduced by 90 because the unrotated
        // sprite extends along its height: a piece straight up has Atan2 = 90 and needs no
        // rotation.
        var length = (int)way.Length();
        sprLine.Owner.SetActive(length >= LINE_HEIGHT);
        if (length < LINE_HEIGHT)
        {
            skipOldPoint = start;
            return;
        }
        (sprLine.Width, sprLine.Height) = (LINE_HEIGHT, length / LINE_HEIGHT * LINE_HEIGHT);
        (sprLine.Transform.LocalPosition, sprLine.Transform.LocalEuler) = (
            start,
            new(0, 0, MathF.Atan2(way.Y, way.X) * Maths.RadToDeg - 90)
        );
    }

    void AllocateLineSprite(int lineMax)
    {
        while (mGoPathLineList != null && mPathLineSprList.Count < lineMax)
        {
            var made = GUtilCore.NewPrefabGameObj<Sprite>(
                "MinimapFieldPathLine",
                mGoPathLineList,
                $"minimap_path_line{mPathLineSprList.Count:00}"
            );
            // Leaving here is needed because the list would not grow and the loop would never end.
            if (made == null)
                return;
            mPathLineSprList.Add(made);
        }
    }

    // ---- Party members in this zone and channel

    void ShowParty()
    {
        if (mGoPartyMembers == null)
            return;
        var (my, used) = (GetMyCharInfo(), 0);
        // Filled afresh with each update. AddRange copies the entries, so the list given to
        // ShowNameUnless is separate from the controller's own collection.
        _names.Clear();
        if (mZoneMapController != null)
            _names.AddRange(mZoneMapController.Names);
        if (ConstParty.IsParty())
            foreach (var member in ConstParty.GetPartyInfo().member_list)
            {
                // Leaves out my hero himself, members who are elsewhere or have no position, and
                // those for whom the zone map already has a mark.
                if (
                    member == null
                    || member.char_id == my._charId
                    || !ConstParty.IsWithMe(member)
                    || member.coordinate_info == null
                    || mZoneMapController != null && mZoneMapController.HasFieldMark(member.object_id)
                )
                    continue;
                // Marks are taken in order from the start of the list, and a new one is made only
                // when all are in use.
                if (used == mPartyMembers.Count)
                {
                    var made = GUtilCore.NewPrefabGameObj<MinimapFieldMark>("MinimapFieldMark", mGoPartyMembers);
                    // Nothing is left to hide at this point, since each existing mark is already
                    // in use.
                    if (made == null)
                        return;
                    // The name is read when the lambda runs, because the mark may by then stand
                    // for another member.
                    HoverTip.Set(made.Owner, () => made._objName);
                    mPartyMembers.Add(made);
                }
                var mark = mPartyMembers[used++];
                mark.SetFieldMarkInfo(null, member, WorldPosToMapPos(Convert_CoordinateInfo(member.coordinate_info)));
                // Members who follow my hero stand so close together that nobody could read their names.
                mark.ShowNameUnless(_names);
            }
        for (; used < mPartyMembers.Count; used++)
            mPartyMembers[used].Owner.SetActive(false);
    }
}
