/*
 * Lists the stats of each rank of the hero's class as rows that can be turned over, and asks for a
 * new hero name. PopupRankInfo holds the one turned rank and hands its Turn method to every
 * RankInfoScrollItem it fills. A click on a row calls back with a rank, and the popup stores it
 * and refills the whole list, so the rows never decide by themselves which side they show.
 * PopupRenameCharacter is separate: it checks the typed name, asks for confirmation and then sends
 * the rename request.
 */
namespace Vandor.Client;

/// <summary>Popup that lists the stats of each rank of my hero's class.</summary>
public sealed class PopupRankInfo : BasePopup
{
    public UIScrollViewRecycle list;

    /// <summary>The rank whose list row is turned over to show all its stats.</summary>
    int _turned;

    public void SetPopupRankInfo()
    {
        isCreatedOrSet();
        PopupUIMgr.instance.OpenPopup(Owner);
        // 0 stands for no turned row, so the popup opens with the fronts showing even if a row was
        // turned last time.
        _turned = 0;
        Fill();
        // Done on opening but not in Turn, which refills the list without asking for the scroll
        // position to be reset.
        list.ResetPosition();
    }

    /// <summary>
    /// Reads the table again at each call. A class without rank rows gives an empty list instead of
    /// null.
    /// </summary>
    void Fill() =>
        list.Show(
            GExcelTableMgr.ClassRankStatTable.TryGetDataListById(GetMyCharInfo()._classId) ?? [],
            (row, stats) => row.Get<RankInfoScrollItem>().SetRankInfoScrollItem(stats, stats.Rank == _turned, Turn)
        );

    /// <summary>
    /// Replaces the previous choice: with rank 3 turned, a click on rank 5 turns 5 over and 3 back
    /// in the same refill.
    /// </summary>
    void Turn(int rank)
    {
        _turned = rank;
        Fill();
    }

    [Callable]
    public void OnClick_Close() => CloseSelf();
}

/// <summary>List row for a rank: the main stats on the front, all stats on the back.</summary>
public sealed class RankInfoScrollItem : Component
{
    /// <summary>
    /// The order matters twice: the front reads the first four entries by index as damage, armour,
    /// HP and MP, and the back lists its lines in this order. Add new stats after those four.
    /// </summary>
    static readonly (STAT_TYPE Type, Func<TData_ClassRankStat, int> ValueOf)[] Stats =
    [
        (STAT_TYPE.Damage, static row => row.Damage),
        (STAT_TYPE.Armor, static row => row.Armor),
        (STAT_TYPE.MaxHP, static row => row.MaxHP),
        (STAT_TYPE.MaxMP, static row => row.MaxMP),
        (STAT_TYPE.HitRating, static row => row.HitRating),
        (STAT_TYPE.DodgeRating, static row => row.DodgeRating),
        (STAT_TYPE.CriticalHitRating, static row => row.CriticalHitRating),
        (STAT_TYPE.CriticalHitDodgeRating, static row => row.CriticalHitDodgeRating),
        (STAT_TYPE.CriticalHitPower, static row => row.CriticalHitPower),
        (STAT_TYPE.CriticalHitResist, static row => row.CriticalHitResist),
        (STAT_TYPE.BasicAttackPower, static row => row.BasicAttackPower),
        (STAT_TYPE.BasicAttackResist, static row => row.BasicAttackResist),
        (STAT_TYPE.SkillPower, static row => row.SkillPower),
        (STAT_TYPE.SkillResist, static row => row.SkillResist),
    ];

    public SceneObject front,
        back;
    public Sprite spr_icon,
        spr_class;
    public Label txt_name;
    public Grid lines;

    /// <summary>
    /// Rank and callback are replaced at each fill, because a recycled row can come to show another
    /// rank.
    /// </summary>
    int _rank;
    Action<int> _turn;

    public void SetRankInfoScrollItem(TData_ClassRankStat stats, bool turned, Action<int> turn)
    {
        (_rank, _turn) = (stats.Rank, turn);
        front.SetActive(!turned);
        back.SetActive(turned);
        if (turned)
        {
            // Stats that are 0 at this rank get no line, so the number of lines differs between
            // ranks and the grid has to be laid out again afterwards.
            GUtil.FillRows(
                lines.Owner,
                [.. Stats.Where(stat => stat.ValueOf(stats) != 0)],
                (line, stat) => ShowLine(line, stat.Type, stat.ValueOf(stats))
            );
            lines.Reposition();
            return;
        }
        if (GExcelTableMgr.PlayerCharacterRankTable.TryGetData(stats.Rank) is not { } rank)
            return;
        GUtil.SetUISpriteAtlasSpr(spr_icon, rank.IconAtlas, rank.IconSprite);
        GUtil.SetUISprite(spr_class, GetCharClassIcon(stats.ClassID, true));
        txt_name.Text = GetLanguageText(rank.Name);
        // Unlike the back, the front shows its four stats even when they are 0.
        foreach (
            var (label, stat) in new[] { ("txt_damage", Stats[0]), ("txt_armor", Stats[1]), ("txt_hp", Stats[2]), ("txt_mp", Stats[3]) }
        )
            GUtil.SetUILabelText(front, label, ConstItem.GetStatValue(stat.Type, stat.ValueOf(stats), true));
    }

    static void ShowLine(SceneObject line, STAT_TYPE type, int value)
    {
        GUtil.SetUILabelText(line, "txt_name", ConstItem.GetStatName(type));
        GUtil.SetUILabelText(line, "txt_value", ConstItem.GetStatValue(type, value, true));
    }

    [Callable]
    public void OnClick_Detail() => _turn?.Invoke(_rank);

    /// <summary>
    /// Passes 0 instead of the row's rank, which leaves no row turned.
    /// </summary>
    [Callable]
    public void OnClick_Back() => _turn?.Invoke(0);
}

/// <summary>Popup for renaming my hero, which uses up a rename item.</summary>
public sealed class PopupRenameCharacter : BasePopup
{
    const string Title = "UI_CharacterSelection_Create_Error_Title";

    public TextInput input_nickname;

    int mItemId;

    public void ShowPopup(int itemId)
    {
        isCreatedOrSet();
        PopupUIMgr.instance.OpenPopup(Owner);
        (mItemId, input_nickname.Text) = (itemId, "");
    }

    [Callable]
    public void OnClick_OkBtn()
    {
        // Send the name that was checked, even if the text field changes before the player confirms.
        var (name, item) = (input_nickname.Text, mItemId);
        // A true result means the name is refused: the message appears and this popup stays open,
        // so the player can correct the text.
        if (IsNotPossibleName(name))
        {
            GameMsgCore.instance.Show_GameMsgBoxKey(Title, "SVR_ERROR_CHAR_WRONG_NAME");
            return;
        }
        // Nothing is sent until the player confirms. The popup then closes right after sending,
        // without waiting for the server's answer.
        GameMsgCore.Ask(
            GetLanguageText(Title),
            GetLanguageText("UI_Desc_NicknameChange_Repopup"),
            () =>
            {
                GamePacket.instance.SendReq_RenameCharItem(item, name);
                CloseSelf();
            }
        );
    }

    [Callable]
    public void OnClick_CloseBtn() => CloseSelf();
}
