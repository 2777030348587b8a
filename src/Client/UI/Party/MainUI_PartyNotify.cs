/*
 * Fills one member row from either of two sources and starts a run to that member. The overload
 * with an entity takes position and HP from it and clears mMemberInfo, so OnClick_Move starts no
 * run for that row; the other keeps the PARTY_MEMBER_INFO, on which RefreshHpShield, Place and
 * OnClick_Move depend. Both share ShowWho, ShowDistance and ShowBars. Vote icon and class badge
 * take turns: SetVoteState switches them, and disabling the row hides the icon.
 */
namespace Vandor.Client;

/// <summary>List row on the main screen for a party member: name, HP, distance, and a button to run to him.</summary>
public sealed class MainUI_PartyNotify : Component
{
    public enum VoteState
    {
        Yes,
        No,
        Question,
    }

    const int ArrowFrom = 11;

    /// <summary>
    /// Indexed by VoteState, so both must keep the same order.
    /// </summary>
    static readonly string[] Votes = ["00_spr_vote_accept", "00_spr_vote_reject", "00_spr_vote_waiting"];

    public RankBadge mGoClassRank;
    public SceneObject mGoHP,
        mGoDir;
    public Sprite mSprHP,
        mSprShield,
        mSprLeader,
        mSprVoteState;
    public Label mTxtName,
        mTxtZoneName,
        mTxtDistance;
    public Button mBtnMove;

    PARTY_MEMBER_INFO mMemberInfo;

    public long _charID { get; private set; }

    static int Here => GetCurrentZoneID();

    protected override void OnDisabled() => mSprVoteState.Owner.SetActive(false);

    void ShowWho(long charId, int classId, int level, string name)
    {
        _charID = charId;
        Owner.SetActive(true);
        SocialRows.ShowWho(mGoClassRank, mTxtName, classId, level, name);
        mSprLeader.Owner.SetActive(ConstParty.IsMyPartyLeader(charId));
        mGoClassRank.Owner.SetActive(!mSprVoteState.Owner.Active);
    }

    /// <summary>Shows a team member whose entity is near my hero.</summary>
    public void SetPartyNotify(TEAM_MEMBER_INFO info, BaseEntity entity)
    {
        mMemberInfo = null;
        ShowWho(info.char_id, info.class_id, info.level, info.name);
        mTxtZoneName.Owner.SetActive(false);
        mTxtDistance.Owner.SetActive(true);
        mGoHP.SetActive(true);
        // Inside an instance the hero can't be sent to a member.
        mBtnMove.Owner.SetActive(false);
        ShowDistance(entity.Transform.Position);
        ShowBars(entity._hpCur, entity._hpMax, entity._shield);
    }

    public void SetPartyNotify(PARTY_MEMBER_INFO info)
    {
        mMemberInfo = info;
        ShowWho(info.char_id, info.class_id, info.level, info.name);
        var near = ConstParty.IsWithMe(info);
        mTxtZoneName.Owner.SetActive(!near);
        mTxtDistance.Owner.SetActive(near);
        mGoHP.SetActive(near);
        if (near && info.coordinate_info != null)
            ShowDistance(Place);
        else if (!near)
        {
            mGoDir.SetActive(false);
            mTxtZoneName.Text = PlaceOf(info);
        }
        mBtnMove.Owner.SetActive(info.zone_channel_id >= 0 && !GExcelTableMgr.ZoneInstanceTable.IsValidData(Here));
        RefreshHpShield();
    }

    static string PlaceOf(PARTY_MEMBER_INFO info)
    {
        if (info.zone_id == 0)
            return "";
        var name = GExcelTableMgr.ZoneTable.TryGetData(info.zone_id) is { } zone ? GetLanguageText(zone.Name) : "zoneData null";
        // Channel ids start at 0 but are shown from 1, so id 2 reads Ch3. A dungeon or a negative
        // id shows the name alone.
        return info.zone_channel_id < 0 || ConstUtil.IsDungeon(info.zone_id) ? name : $"{name}  Ch{info.zone_channel_id + 1}";
    }

    /// <summary>
    /// Callers check coordinate_info first, since the fallback is the zero point and not the
    /// member's place.
    /// </summary>
    Vector3 Place => mMemberInfo.coordinate_info == null ? default : Convert_CoordinateInfo(mMemberInfo.coordinate_info);

    void ShowDistance(Vector3 him)
    {
        var me = GetCurrentPlayerPos();
        var away = (int)GetDistanceNoY(me, him);
        mTxtDistance.Text = $"{GUtilCore.NumberToCommaText(away)}m ";
        // The cast above cuts off decimals, so 10.9 shows as 10 with no arrow, and the arrow
        // starts at 11.
        mGoDir.SetActive(away >= ArrowFrom);
        if (away < ArrowFrom || ZoneCameraCore.instance == null)
            return;
        var camera = ZoneCameraCore.instance.GetCameraWorldPos();
        // Compares the directions from the camera to the member and to the hero, and turns the
        // arrow around Z by that angle, converted to the radians the quaternion needs.
        mGoDir.Transform.LocalRotation = Quaternion.CreateFromAxisAngle(
            Vector3.UnitZ,
            ContAngle(Vector3.Normalize(him - camera), Vector3.Normalize(me - camera)) * MathF.PI / 180
        );
    }

    /// <summary>Angle between the two directions as seen from above, from 0 to 360 degrees.</summary>
    public static float ContAngle(Vector3 fwd, Vector3 targetDir)
    {
        // Rounding can push the dot product of unit vectors just past 1, for which Acos gives NaN,
        // hence the clamp. Acos reaches only 180, so the side decides the rest: from +Z, +X gives
        // 90 and -X gives 360 - 90 = 270.
        var angle = MathF.Acos(Math.Clamp(Vector3.Dot(fwd, targetDir), -1, 1)) * 180 / MathF.PI;
        if (AngleDir(fwd, targetDir, Vector3.UnitY) >= 0)
            return angle;
        angle = 360 - angle;
        return angle > 359.9999f ? angle - 360 : angle;
    }

    /// <summary>
    /// Gives 1 or -1 for the side of fwd on which targetDir lies around up, and 0 if they are
    /// parallel or opposite, which ContAngle treats like 1.
    /// </summary>
    public static float AngleDir(Vector3 fwd, Vector3 targetDir, Vector3 up) => MathF.Sign(Vector3.Dot(Vector3.Cross(fwd, targetDir), up));

    public void RefreshHpShield()
    {
        ShowBars(Value(STAT_TYPE.HP), Value(STAT_TYPE.MaxHP), Value(STAT_TYPE.Shield));

        float Value(STAT_TYPE type) => MathF.Round(ConstParty.GetPartyMemberStatValue(mMemberInfo, type));
    }

    void ShowBars(float hp, float most, float shield)
    {
        // The scale grows when HP and shield exceed the maximum: 800 HP of 1000 with a shield of
        // 400 fill 800/1200 and 1200/1200. The shield's fill includes the HP, so it ends where
        // both together end.
        var all = Math.Max(most, hp + shield);
        mSprHP.Fill = most < 1 ? 0 : hp / all;
        mSprShield.Owner.SetActive(shield > 0);
        mSprShield.Fill = most < 1 ? 0 : (hp + shield) / all;
    }

    public void SetVoteState(bool isShowIcon, VoteState state)
    {
        mSprVoteState.Owner.SetActive(isShowIcon);
        mGoClassRank.Owner.SetActive(!isShowIcon);
        if (isShowIcon)
            mSprVoteState.SpriteName = Votes[(int)state];
    }

    // ---- Running to the member

    [Callable]
    public void OnClick_Move()
    {
        if (ConstUtil.IsPetRaceZone())
        {
            ConstPetRace.ShowDontMoveZonePopup();
            return;
        }
        if (mMemberInfo?.coordinate_info == null || GetCurrentPlayer() == null)
            return;
        var zone = mMemberInfo.zone_id;
        if ((ConstDungeon.IsEliteDungeon(Here) || ConstDungeon.IsEliteDungeon(zone)) && zone != Here)
        {
            GameMsgCore.instance.Show_GameMsgBoxKey("UI_System_Notice", "GameMsgNotice_Move_EliteDungeon_MoveFail");
            return;
        }
        // A phase change stops any run; a dungeon on either side stops only a run between zones,
        // since && binds before ||.
        if (GUtilCore.IsPhaseChange() || zone != Here && (ConstDungeon.IsDungeon(Here) || ConstDungeon.IsDungeon(zone)))
            return;
        if (MemberJourney.ChangeChannel(mMemberInfo))
            return;
        var place = Place;
        if (MemberJourney.To(mMemberInfo) is { } journey && zone == Here)
        {
            // A journey already aimed close enough to the member's place goes on; a new one starts
            // only once he has moved away from its target.
            if (GetDistanceNoY(place, journey.targetPos) < MemberJourney.Arrived)
                return;
            // Aim a little beyond the member, because he keeps moving.
            place += Vector3.Normalize(place - GetCurrentPlayerPos()) * 2;
        }
        MemberJourney.Go(mMemberInfo, place);
    }
}
