/*
 * Fills the list beside a zone's map and turns clicks on rows, marks or the bare map into
 * journeys. SetFieldScrollItemList is the centre of the list: it settles the mode, collects the
 * entries in _listed, and then updates tabs, rows and marks. Clicks on rows look for the matching
 * mark and continue as a click on that mark. From there GoHere handles targets in my hero's own
 * zone and GoElsewhere those in another zone.
 */
namespace Vandor.Client;

/// <summary>Contents of the list beside a zone's map.</summary>
public enum InfoMode
{
    None,
    Monster,
    NPC,
    Indun,
    Help,
    Channel,
    /// <summary>
    /// A request rather than a kind of contents: like None, it is replaced by Resolve before the
    /// list is filled.
    /// </summary>
    Current,
    GuildWar_User,
    GuildWar_Building,
}

// The list, and clicks on the map, its marks and the list's rows.
public sealed partial class ZoneMapController
{
    // ---- Tabs

    [Callable]
    public void OnClick_TabMonster() => SetFieldScrollItemList(InfoMode.Monster);

    [Callable]
    public void OnClick_TabNPC() => SetFieldScrollItemList(InfoMode.NPC);

    [Callable]
    public void OnClick_TabGuildWarUser() => SetFieldScrollItemList(InfoMode.GuildWar_User);

    [Callable]
    public void OnClick_TabGuildWarBuilding() => SetFieldScrollItemList(InfoMode.GuildWar_Building);

    [Callable]
    public void OnClick_TabHelp() => SetFieldScrollItemList(mInfoMode == InfoMode.Help ? InfoMode.Current : InfoMode.Help);

    [Callable]
    public void OnClick_TabChannel() => SetFieldScrollItemList(mInfoMode == InfoMode.Channel ? InfoMode.Current : InfoMode.Channel);

    /// <summary>
    /// The check matters because OnClick_TabHelp is a toggle and would open the help from any other
    /// mode.
    /// </summary>
    public void OnClick_TabHelpOff()
    {
        if (mInfoMode == InfoMode.Help)
            OnClick_TabHelp();
    }

    public void OnClick_TabChannelOff() => SetFieldScrollItemList(InfoMode.Current);

    InfoMode Resolve(InfoMode asked)
    {
        // The mode being left still counts here. Asked for Current while NPC is shown, the result
        // is NPC; coming from Help or Channel on a field map, it is Monster.
        if (asked is InfoMode.Current or InfoMode.None)
            asked =
                mIsIndunMap ? InfoMode.Indun
                : mInfoMode == InfoMode.NPC ? InfoMode.NPC
                : InfoMode.Monster;
        // A guild war map has its own two lists in place of the dungeon list. Buildings stay
        // selected if they were shown; otherwise the users come first.
        return asked == InfoMode.Indun && mIsGuildWarMap
            ? mInfoMode == InfoMode.GuildWar_Building
                ? InfoMode.GuildWar_Building
                : InfoMode.GuildWar_User
            : asked;
    }

    void SetFieldScrollItemList(InfoMode modeCur)
    {
        mInfoMode = Resolve(modeCur);
        _listed.Clear();
        if (mInfoMode is InfoMode.Monster or InfoMode.NPC)
            ListMonstersOrPeople();
        else if (mInfoMode == InfoMode.Indun)
            _listed.AddRange(mFieldObjDataList);
        else if (mInfoMode == InfoMode.Help)
            _listed.AddRange(ConstMinimap._ZoneHelpObjDataList);
        else if (mInfoMode == InfoMode.Channel)
            ListChannels();
        else
            _listed.AddRange(
                mFieldObjDataList
                    .Where(thing =>
                        thing.iconType
                        == (mInfoMode == InfoMode.GuildWar_User ? eMinimapIconType.GuildWar_User : eMinimapIconType.GuildWar_Building)
                    )
                    .OrderByDescending(thing => thing.subType)
            );
        // Must follow the filling of the list, since ListMonstersOrPeople may have switched to the
        // other tab.
        ShowTabs();
        // The minimap on the main screen has no list.
        if (mGoList != null)
            ConstMinimap.BuildFieldScrollItemList(
                Owner,
                _listed,
                mScrollItemList,
                GUtilCore.TryGetChild<ScrollView>(Owner, "ScrollView"),
                mGoList.Get<Grid>()
            );
        GUtilCore.TrySetActive(mTxtNoObj == null ? null : mTxtNoObj.Owner, _listed.Count == 0);
        // Only these modes pass their tab on to the marks. Help, channels and the dungeon list
        // leave the marks as they are.
        if (mInfoMode is InfoMode.Monster or InfoMode.NPC or InfoMode.GuildWar_User or InfoMode.GuildWar_Building)
            foreach (var mark in mFieldMarkList)
                if (mark._isUse)
                    mark.CheckAndShowTabObj(mInfoMode);
        // Marks and rows are reused, so their quest icons have to be set again.
        UpdateQuestObj(true);
    }

    /// <summary>
    /// Monsters without a table row count as level 0 and so come first. Equal levels keep their
    /// order, as OrderBy is stable.
    /// </summary>
    static int LevelOf(FieldObjData thing) => GExcelTableMgr.EntityMonsterTable.TryGetData(thing.entityId)?.Level ?? 0;

    /// <summary>Lists monsters or NPCs. If the chosen tab would be empty, the other one is used.</summary>
    void ListMonstersOrPeople()
    {
        var monsters = mFieldObjDataList.Where(thing => ConstMinimap.IsMonsterTabObj(thing.iconType)).OrderBy(LevelOf).ToList();
        var people = mFieldObjDataList.FindAll(thing => ConstMinimap.IsNPCTabObj(thing.iconType));
        // The NPCs that may be listed; the others are part of the map's objects but get no row.
        var seen = people.FindAll(thing => GExcelTableMgr.EntityNpcTable.TryGetData(thing.entityId) is { IsMinimapViewValue: > 0 });
        // At most one switch takes place, because the second test is skipped after the first. With
        // NPC chosen, no listed NPC and 3 monsters, the mode becomes Monster.
        if (mInfoMode == InfoMode.Monster && monsters.Count == 0 && people.Count > 0)
            mInfoMode = InfoMode.NPC;
        else if (mInfoMode == InfoMode.NPC && seen.Count == 0 && monsters.Count > 0)
            mInfoMode = InfoMode.Monster;
        WhyNot.Set(mBtnMonster, monsters.Count > 0, "UI_MiniMap_NobodyHere");
        WhyNot.Set(mBtnNPC, seen.Count > 0, "UI_MiniMap_NobodyHere");
        _listed.AddRange(mInfoMode == InfoMode.Monster ? monsters : seen);
    }

    void ListChannels()
    {
        var name = GetLanguageText(GExcelTableMgr.ZoneTable.TryGetData(_zoneId)?.Name);
        // Channels count from 0 in data0, which SelectScrollItem compares and sends, but from 1 in
        // the label: data0 = 0 is shown as channel 1.
        for (var i = 0; i < ConstMinimap.GetChannelMax(_zoneId); i++)
            _listed.Add(
                new(eMinimapIconType.Channel, 0, "") { data0 = i, realName = $"{name} {StringFormatKey("UI_Map_CurrentChannel", i + 1)}" }
            );
    }

    void ShowTabs()
    {
        // In help, channel and dungeon mode both values are false, so all four of these tabs are
        // hidden.
        var (field, war) = (
            mInfoMode is InfoMode.Monster or InfoMode.NPC,
            mInfoMode is InfoMode.GuildWar_User or InfoMode.GuildWar_Building
        );
        Tab(mBtnMonster, field, InfoMode.Monster);
        Tab(mBtnNPC, field, InfoMode.NPC);
        Tab(mBtnUser, war, InfoMode.GuildWar_User);
        Tab(mBtnBuilding, war, InfoMode.GuildWar_Building);
        GUtilCore.TrySetActive(mGoTabHelp, mInfoMode == InfoMode.Help);
        GUtilCore.TrySetActive(mGoTabChannel, mInfoMode == InfoMode.Channel);
        GUtilCore.TrySetActive(mGoTabIndun, mInfoMode == InfoMode.Indun);
        if (mTglHelp != null)
        {
            mTglHelp.Owner.SetActive(!war);
            // The mode can also change without a click on the toggle, so its state is set from the
            // mode each time.
            mTglHelp.SetUIToggleValue(mInfoMode == InfoMode.Help);
        }
        if (mTglChannel != null)
            mTglChannel.SetUIToggleValue(mInfoMode == InfoMode.Channel);
    }

    void Tab(Button tab, bool shown, InfoMode mode)
    {
        if (tab == null)
            return;
        tab.Owner.SetActive(shown);
        tab.NormalSprite = mInfoMode == mode ? "tab_on" : "tab";
    }

    // ---- Clicks

    [Callable]
    public void SelectMark(MinimapFieldMark fieldMark)
    {
        // While channels or help are open, a click on a mark only closes them and does not send my
        // hero anywhere.
        if (mInfoMode == InfoMode.Channel)
            OnClick_TabChannelOff();
        else if (mInfoMode == InfoMode.Help)
            OnClick_TabHelpOff();
        else if (fieldMark != null)
            OnClick_FieldMark(fieldMark);
    }

    [Callable]
    public void SelectScrollItem(MinimapScrollItem scrollItem)
    {
        if (scrollItem == null)
            return;
        if (mInfoMode == InfoMode.Help)
        {
            OnClick_TabHelpOff();
            return;
        }
        if (scrollItem._iconType == eMinimapIconType.Channel)
        {
            // Ignores an invalid channel, the one my hero is already in, and clicks while there is
            // no player.
            if (scrollItem._data0 < 0 || scrollItem._data0 == GetCurrentChannelId() || !GetCurrentPlayer().Is(out var me))
                return;
            me.TrySend_ChannelChangeCast(CAST_INSTANCE_MOVE_TYPE.CAST_MOVE_CHANNEL, scrollItem._data0, 0, 0, 0);
            MinimapUIWnd2.instance.OnClick_CloseBtn();
            return;
        }
        // In a guild war the object id alone decides, without regard to icon, entity or position.
        // If it finds nothing, the searches below still follow.
        var mark = ConstUtil.IsGuildWarZone()
            ? mFieldMarkList.Find(shown => shown._isUse && shown._objectId == scrollItem._objectId)
            : null;
        // The same monster can be listed for several areas: first look for the mark at the row's own position.
        if (mark == null)
            mark = mFieldMarkList.Find(shown => Fits(shown) && shown._posWorld == scrollItem._posWorld);
        // If no mark lies at exactly the row's position, the first one for the same object will
        // do.
        if (mark == null)
            mark = mFieldMarkList.Find(Fits);
        // A hidden mark is not followed, so the click on its row has no effect.
        if (mark != null && mark.Owner.Active)
            OnClick_FieldMark(mark);

        // Marks not in use are passed over, as they may still hold the values of an earlier
        // object. Position is left to the caller.
        bool Fits(MinimapFieldMark shown) =>
            shown._isUse
            && shown._iconType == scrollItem._iconType
            && shown._entityId == scrollItem._entityId
            && shown._objectId == scrollItem._objectId;
    }

    public void OnClick_FieldMark(MinimapFieldMark fieldMark)
    {
        if (fieldMark == null)
        {
            GLog.Log("OnClick_FieldMark:NULL");
            return;
        }
        // There are three cases: a target in the present zone, a portal in another zone that leads
        // back here, and any other target in another zone. Only the portal needs a different
        // destination than the mark's own position.
        if (IsHere)
        {
            // This is only a notice; my hero still sets out for the place.
            if (FieldBossClock.IsAway(fieldMark._entityId))
                FieldBossClock.SayAway();
            GoHere(fieldMark._iconType, fieldMark._entityId, fieldMark._objectId, fieldMark._posWorld);
        }
        else if (fieldMark._iconType == eMinimapIconType.Portal && fieldMark._data0 == Here)
            GoElsewhere(eAutoCommandType.Move, 0, BeforeGate(fieldMark._posWorld));
        else
            GoElsewhere(
                fieldMark._iconType == eMinimapIconType.Monster ? eAutoCommandType.Battle : eAutoCommandType.Move,
                fieldMark._entityId,
                fieldMark._posWorld
            );
    }

    /// <summary>Position inside the zone, some steps before a gate at its edge. A gate that leads back to my hero's present zone would
    /// return him as soon as he has arrived.</summary>
    Vector3 BeforeGate(Vector3 gate)
    {
        const float steps = 6;
        // The direction is taken level, so the result keeps the gate's height. For a gate at (100,
        // 5, 0) and a map centre at (0, 0, 0) the point is (94, 5, 0).
        var inwards = _mapCenterPos - gate;
        return gate + Maths.Unit(inwards with { Y = 0 }) * steps;
    }

    /// <summary>Sends my hero to an object in this zone. If it can be attacked, he attacks it there.</summary>
    public static void GoHere(eMinimapIconType type, int entityId, long objectId, Vector3 place)
    {
        var attackable = ConstMinimap.IsAttackableObjectType(type);
        // War targets depend on whose side the object is on, so they are handled separately and do
        // not reach the general journey below.
        if (attackable && ConstUtil.IsGuildWarZone())
        {
            GoToWar(entityId, objectId, GetNavPos(place));
            return;
        }
        // Drops the present focus before the journey to the new target begins.
        if (attackable)
            AutoPlayUtil.instance.SetFocusEntity(null);
        else if (
            GUtilCore.IsEliteCrystal()
            && entityId > 0
            && GExcelTableMgr.EntityTable.TryGetData(entityId) is { EntityType: (int)eEntityType.Gather }
        )
        {
            // For a gathering object in an elite crystal dungeon, the running auto command and
            // movement are ended before the new journey is set.
            Auto.CancelAutoMode();
            MyNavMgr.instance.MyNav_StopMove();
        }
        Auto.SetJourneyMode(attackable ? eAutoCommandType.Battle : eAutoCommandType.Move, Here, entityId, place);
    }

    static void GoToWar(int entityId, long objectId, Vector3 place)
    {
        // An object of my own team is only walked to, with entity id 0. An enemy is attacked, but
        // only if its entity can be found; otherwise the click does nothing and a running command
        // continues.
        if (NetObjectMgr.instance.IsMyTeamEntity(objectId))
        {
            Auto.CancelAutoMode();
            Auto.SetJourneyMode(eAutoCommandType.Move, Here, 0, place);
        }
        else if (NetObjectMgr.instance.GetAIEntityByObjectId(objectId).Is(out var foe))
        {
            Auto.CancelAutoMode();
            // The journey names this one object by its id, and the entity is then also set as the
            // attack target. Both follow the cancelling of the earlier command.
            Auto.SetJourneyModeToObject(eAutoCommandType.Battle, Here, entityId, objectId, place);
            AutoPlayUtil.instance.SetAttackTargetEntity(foe, eAutoTargetType.TouchFocus);
        }
    }

    void GoElsewhere(eAutoCommandType type, int entityId, Vector3 place)
    {
        // Leaves without a message if my hero is in a private phase or an elite dungeon, or if no
        // path leads to the map's zone. The goal is therefore shown only for journeys that were
        // really set.
        if (GUtilCore.IsPhaseChange() || ConstDungeon.IsEliteDungeon() || !ConstQuest.IsMovableZonePathPos(Here, _zoneId, out _))
            return;
        Auto.SetJourneyMode(type, _zoneId, entityId, place);
        ShowGoal(place);
    }

    [Callable]
    public void OnClick_FieldMap()
    {
        // The minimap lies behind the button that skips a dialogue or cutscene, which players often click once too often.
        if (GetCurrentPlayer() == null || Moment.HasJustTalked || !ConstMinimap.GetUIHitLocalPos(out _, out var local))
            return;
        // Reverses the conversion used for placing marks, with this map's centre and scale.
        var place = ConstMinimap.Convert_MapPosToWorldPos(local, _mapCenterPos, _mapSizeRate);
        if (IsHere)
        {
            GoHere(place);
            return;
        }
        // The other branch does this inside GoHere. The position in another zone is passed on as
        // converted, without GetNavPos.
        Auto.SetMoveTargetMark(false);
        GoElsewhere(eAutoCommandType.Move, 0, place);
    }

    /// <summary>
    /// Walks to a bare point in the present zone. It is static and takes a world position, so it
    /// needs no open map; entity id 0 means there is no object at the destination.
    /// </summary>
    public static void GoHere(Vector3 place)
    {
        Auto.SetMoveTargetMark(false);
        Auto.SetJourneyMode(eAutoCommandType.Move, Here, 0, GetNavPos(place));
    }
}
