/*
 * Shows a field object as a mark on the map and as a row in the list beside it. Each component
 * loads the data into a FieldObjData of its own and offers it through similar properties. Both are
 * made for reuse: filling one resets its quest icon and switches it on with SetIsUse. A tap hands
 * the component to its controller by method name, SelectMark or SelectScrollItem, so renaming
 * those methods there would break the taps.
 */
namespace Vandor.Client;

/// <summary>Mark on a zone's map: icon, name, and a quest icon if a quest needs it.</summary>
public sealed class MinimapFieldMark : Component
{
    /// <summary>
    /// Belongs to this mark and is loaded again on reuse, so SetPos doesn't write to the object
    /// that was passed in.
    /// </summary>
    readonly FieldObjData mObjData = new();
    SceneObject mController,
        mGoQuest;
    Sprite mSprMark;
    Label mTxtName;

    /// <summary>
    /// Whether the mark is assigned at present. It can be true while the mark is hidden, because
    /// CheckAndShowTabObj changes only the visibility.
    /// </summary>
    public bool _isUse { get; private set; }
    public eMinimapIconType _iconType => mObjData.iconType;
    public int _entityId => mObjData.entityId;
    public long _objectId => mObjData.objectId;
    public Vector3 _posWorld => mObjData.posWorld;
    public int _data0 => mObjData.data0;
    public string _objName => mTxtName == null ? "" : mTxtName.Text;
    public bool _isBoss => (_iconType, mObjData.subType) == (eMinimapIconType.Monster, 3);
    /// <summary>
    /// A place made for a quest counts although its quest icon stays hidden; other marks count
    /// while that icon is active.
    /// </summary>
    public bool _isQuest => IsPlace || mGoQuest != null && mGoQuest.Active;

    /// <summary>Whether the mark is only there for a quest, so that it needs no additional quest icon.</summary>
    bool IsPlace => _iconType == eMinimapIconType.Quest;

    protected override void OnCreated() =>
        (mSprMark, mTxtName, mGoQuest) = (Get<Sprite>(), GUtilCore.GetChild<Label>(Owner, "txt_name"), GUtilCore.GetChild(Owner, "quest"));

    public void SetFieldMarkInfo(SceneObject controller, FieldObjData objData, Vector3 ptInMap, bool isSmallMinimap)
    {
        mController = controller;
        mObjData.LoadData(objData);
        Transform.LocalPosition = ptInMap;
        // The sprite follows DrawnType, while _iconType keeps the type from the data. Types up to
        // Channel get no sprite, only a name.
        var type = ConstMinimap.DrawnType(mObjData);
        mSprMark.Enabled = type > eMinimapIconType.Channel;
        if (mSprMark.Enabled)
            GUtil.SetUISpriteAtlasSpr(mSprMark, "MainUI_Atlas2", ConstMinimap.GetMinimapIconName(type, mObjData.subType));
        if (type == eMinimapIconType.NPC)
        {
            // A person without a table row, or with a view value of 0, gets no mark. The component
            // then stays in the pool, switched off.
            if (GExcelTableMgr.EntityNpcTable.TryGetData(mObjData.entityId) is not { IsMinimapViewValue: > 0 } npc)
            {
                SetIsUse(false);
                return;
            }
            // Replaces the general icon set above, but only if both atlas and sprite are named.
            if (npc.IconAtlas.Length > 0 && npc.IconSprite.Length > 0)
                GUtil.SetUISpriteAtlasSpr(mSprMark, npc.IconAtlas, npc.IconSprite);
        }
        // In a guild war zone only members of my team keep their marks.
        if (
            mObjData.iconType == eMinimapIconType.GuildWar_User
            && ConstUtil.IsGuildWarZone()
            && !NetObjectMgr.instance.IsMyTeamEntity(mObjData.objectId)
        )
        {
            SetIsUse(false);
            return;
        }
        mTxtName.Text = ConstMinimap.NameOf(mObjData);
        HoverTip.Set(Owner, () => mTxtName.Text);
        // A reused mark may still show the quest icon of its previous object.
        ShowQuestIcon(false);
        SetIsUse(true);
    }

    /// <summary>Shows a party member. A click on his mark does nothing.</summary>
    public void SetFieldMarkInfo(SceneObject controller, PARTY_MEMBER_INFO partyMember, Vector3 ptInMap)
    {
        // Doesn't touch mObjData, so _objectId, _posWorld and the like say nothing about the
        // member. Only the position on the map and the label are his.
        mController = controller;
        Transform.LocalPosition = ptInMap;
        mSprMark.Enabled = true;
        GUtil.SetUISpriteAtlasSpr(mSprMark, "MainUI_Atlas2", ConstMinimap.GetMinimapIconName(eMinimapIconType.Party, 0));
        mTxtName.Text = GUtilCore.Literal(partyMember.name);
        ShowQuestIcon(false);
        SetIsUse(true);
    }

    public void SetIsUse(bool b)
    {
        _isUse = b;
        Owner.SetActive(b);
    }

    /// <summary>
    /// Both positions must describe the same point; the caller does the conversion.
    /// </summary>
    public void SetPos(Vector3 posWorld, Vector3 ptInMap) => (mObjData.posWorld, Transform.LocalPosition) = (posWorld, ptInMap);

    public void ShowQuestIcon(bool bShow) => GUtilCore.TrySetActive(mGoQuest, bShow && !IsPlace);

    public void CheckAndShowTabObj(InfoMode modeCur)
    {
        // The first case wins, so quest places are hidden in every mode. The Monster and NPC modes
        // each hide only what belongs to the other tab, so a mark of neither tab stays visible in
        // both. Null leaves the visibility as it is.
        bool? shown = modeCur switch
        {
            _ when IsPlace => false,
            InfoMode.Monster => !ConstMinimap.IsNPCTabObj(_iconType),
            InfoMode.NPC => !ConstMinimap.IsMonsterTabObj(_iconType),
            InfoMode.GuildWar_User => _iconType == eMinimapIconType.GuildWar_User,
            InfoMode.GuildWar_Building => _iconType == eMinimapIconType.GuildWar_Building,
            _ => null,
        };
        if (shown is { } value)
            Owner.SetActive(value);
    }

    /// <summary>Shows the name unless it would overlap a name that is already shown. The tip under the pointer shows it in any
    /// case.</summary>
    public void ShowNameUnless(List<Vector4> taken)
    {
        // The area holds left, lower, right and upper edge, with the label's position as its
        // centre: a name of 40 by 10 at (100, 50) gives 80, 45, 120, 55. Another from 110 to 150
        // at the same height overlaps, while names that merely touch don't. Marks asked first win,
        // so one list must be passed to all marks of a map.
        var (at, half) = (Transform.LocalPosition + mTxtName.Transform.LocalPosition, mTxtName.PrintedSize / 2);
        var area = new Vector4(at.X - half.X, at.Y - half.Y, at.X + half.X, at.Y + half.Y);
        var isFree = !taken.Exists(other => area.X < other.Z && area.Z > other.X && area.Y < other.W && area.W > other.Y);
        mTxtName.Owner.SetActive(isFree);
        if (isFree)
            taken.Add(area);
    }

    protected override void OnTap() => Calling.Call(mController, "SelectMark", this);

    /// <summary>The quest icon stands above the mark: a click on the ground there would lead my hero past the person.</summary>
    [Callable]
    public void OnClick_Quest() => OnTap();
}

/// <summary>Row of the list beside a zone's map.</summary>
public sealed class MinimapScrollItem : Component
{
    readonly FieldObjData mObjData = new();
    SceneObject mController,
        mGoQuest;
    Button mBtnBack;
    Sprite mSprIcon;
    Label mTxtName,
        mTxtFar;

    public bool _isUse { get; private set; }
    public eMinimapIconType _iconType => mObjData.iconType;
    public int _entityId => mObjData.entityId;
    public long _objectId => mObjData.objectId;
    public Vector3 _posWorld => mObjData.posWorld;
    public int _data0 => mObjData.data0;
    public string _objName => mTxtName == null ? "" : mTxtName.Text;
    /// <summary>
    /// Depends on the icon alone, since a row's quest icon is also allowed for quest places.
    /// </summary>
    public bool _isQuest => mGoQuest != null && mGoQuest.Active;

    protected override void OnCreated() =>
        (mBtnBack, mSprIcon, mTxtName, mTxtFar, mGoQuest) = (
            Get<Button>(),
            GUtilCore.GetChild<Sprite>(Owner, "spr_icon"),
            GUtilCore.GetChild<Label>(Owner, "txt_name"),
            GUtilCore.GetChild<Label>(Owner, "txt_far"),
            GUtilCore.GetChild(Owner, "quest")
        );

    public void SetScrollItemInfo(SceneObject controller, FieldObjData objData)
    {
        mController = controller;
        mObjData.LoadData(objData);
        mTxtName.Text = NameOf(mObjData);
        // Highlights the channel my hero is in. ShowSelect uses the same two sprites, so a later
        // selection overwrites this.
        ShowBG(_iconType == eMinimapIconType.Channel && _data0 == GetCurrentChannelId());
        // The view value isn't tested here, unlike for marks, so a person without a mark can still
        // have a row.
        if (
            _iconType == eMinimapIconType.NPC
            && GExcelTableMgr.EntityNpcTable.TryGetData(_entityId) is { IconAtlas.Length: > 0, IconSprite.Length: > 0 } npc
        )
            ShowIcon(npc.IconAtlas, npc.IconSprite);
        else
            ShowIcon(ConstMinimap.DrawnType(mObjData), mObjData.subType);
        ShowQuestIcon(false);
        SetIsUse(true);
        // Without this call a reused row would show its old distance until the next turn in
        // OnUpdate.
        ShowFar();
    }

    protected override void OnUpdate()
    {
        // Twice a second at 60 frames per second, which spares each row the lookups in the frames
        // between.
        if (Clock.Frame % 30 == 0)
            ShowFar();
    }

    /// <summary>Shows the distance, since the same kind of monster can be listed for several areas.</summary>
    void ShowFar()
    {
        // While a field boss is away, the time until his return takes the place of the distance.
        if (_entityId > 0 && FieldBossClock.IsAway(_entityId))
        {
            mTxtFar.Text = StringFormatKey("UI_Map_BackIn", ChangeTimeSecToOneString(FieldBossClock.Remain, -1));
            return;
        }
        var me = GetCurrentPlayer();
        // Positions can be compared only if the map shows the zone my hero is in. A position of
        // zero counts as not set, and regions, zones and channels have no distance.
        var shown =
            _iconType > eMinimapIconType.Channel
            && _posWorld != default
            && me != null
            && mController != null
            && mController.Get<ZoneMapController>().Is(out var map)
            && map._zoneId == GetCurrentZoneID();
        mTxtFar.Text = shown ? StringFormatKey("UI_Map_Far", (int)GetDistanceNoY(_posWorld, me.Pos)) : "";
    }

    static string NameOf(FieldObjData thing)
    {
        // The title becomes a coloured line of its own above the name.
        var title = string.IsNullOrEmpty(thing.keyTitle) ? "" : $"[64f077]{GetLanguageText(thing.keyTitle)}[-]\n";
        // Only monsters and guild war buildings with an id get a level from the monster table, as
        // in "Lv.12 Name". If their table row is missing, the fixed text replaces the title too.
        if (thing.iconType is not (eMinimapIconType.Monster or eMinimapIconType.GuildWar_Building) || thing.entityId < 1)
            return title + ConstMinimap.NameOf(thing);
        return GExcelTableMgr.EntityMonsterTable.GetData(thing.entityId) is { } row
            ? $"{title}Lv.{row.Level} {ConstMinimap.NameOf(thing)}"
            : "Unknown Monster";
    }

    public void SetIsUse(bool b)
    {
        _isUse = b;
        Owner.SetActive(b);
    }

    public void ShowQuestIcon(bool bShow) => GUtilCore.TrySetActive(mGoQuest, bShow);

    public void ShowBG(bool bSelect)
    {
        if (mBtnBack != null)
            mBtnBack.NormalSprite = bSelect ? "01_slot_01" : "01_slot_02";
    }

    public void ShowSelect(bool bSelect) => ShowBG(bSelect);

    public void ShowIcon(string atlasName, string spriteName)
    {
        // Needed on reuse, since the other overload hides the icon for types up to Channel.
        mSprIcon.Owner.SetActive(true);
        GUtil.SetUISpriteAtlasSpr(mSprIcon, atlasName, spriteName);
    }

    public void ShowIcon(eMinimapIconType iconType, int subType)
    {
        if (iconType <= eMinimapIconType.Channel)
            mSprIcon.Owner.SetActive(false);
        else
            ShowIcon("MainUI_Atlas2", ConstMinimap.GetMinimapIconName(iconType, subType));
    }

    protected override void OnTap() => Calling.Call(mController, "SelectScrollItem", this);
}
