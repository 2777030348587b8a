/*
 * Edits an emblem in a record of its own and passes it on only on confirmation.
 * SetPopupCreateEmblem copies the starting emblem in; after that, a tab chooses a kind of part
 * through UpdateUi, and clicks in the lists go to SelectItem and SelectColor, which change the
 * record and redraw. UpdateBtn must follow each change, because it draws the preview and computes
 * the price that OnClick_Ok checks. For a new guild the result goes to PopupCreateGuild, otherwise
 * out as a change request. CreateGuildMarkScrollItem draws one row of the parts list.
 */
namespace Vandor.Client;

/// <summary>Popup for composing the emblem of a new guild or of my hero's guild.</summary>
public sealed class PopupCreateEmblem : ZonePopup<PopupCreateEmblem>
{
    public SceneObject GuildMark,
        marks,
        colors,
        Cash;
    public ScrollView scroll;
    public TabRow tabs;
    public Label txt_count;
    public Button btn_ok;

    readonly GUILD_MARK_INFO mGuildMarkInfo = new();
    eGuildMarkType mGuildMarkType;
    bool mIsFirst;
    int mNeedTolen;

    /// <summary>
    /// Tabs count from 0 and the types from 1: tab 0 is type 1, and UpdateUi subtracts the 1 again
    /// to mark the tab.
    /// </summary>
    protected override void OnCreated() => tabs.Chose = tab => UpdateUi((eGuildMarkType)(tab + 1));

    public void SetPopupCreateEmblem(GUILD_MARK_INFO info, bool isFirst)
    {
        Show();
        // The record and mIsFirst must be set before UpdateUi, whose lists read the chosen ids and
        // decide by mIsFirst whether to show prices. A null info starts an empty emblem.
        Take(info ?? new());
        mIsFirst = isFirst;
        UpdateUi(mGuildMarkInfo.nationalflag_id > 0 ? eGuildMarkType.NationalFlag : eGuildMarkType.MainMark);
        UpdateBtn();
    }

    public override bool Lasts =>
        mIsFirst
            ? !ConstGuild.IsGuild()
            : ConstGuild.GetMyAuthorizeByType(GUILD_MEMBER_GRADE_AUTHORIZE_TYPE.GUILD_MEMBER_GRADE_AUTHORIZE_CHANGE_MARK);

    public override void PopupRefresh() => UpdateBtn();

    /// <summary>
    /// Copies field by field, so that editing leaves the caller's record alone. A field added to
    /// the emblem must be added here and in OnClick_Ok.
    /// </summary>
    void Take(GUILD_MARK_INFO info)
    {
        var mark = mGuildMarkInfo;
        (mark.main_guild_mark_id, mark.main_guild_mark_color_id) = (info.main_guild_mark_id, info.main_guild_mark_color_id);
        (mark.pattern_id, mark.pattern_color_id) = (info.pattern_id, info.pattern_color_id);
        (mark.decoration_id, mark.nationalflag_id) = (info.decoration_id, info.nationalflag_id);
    }

    // ---- The parts and colours on offer

    void UpdateUi(eGuildMarkType type)
    {
        mGuildMarkType = type;
        tabs.Mark((int)type - 1);
        ShowMarks();
        ShowColors();
        scroll.ResetPosition();
    }

    /// <summary>
    /// The "none" row has id 0, which equals ChosenMark while no part is chosen, so it is marked as
    /// selected then. Prices show only where they count: a first emblem pays for its decoration
    /// alone.
    /// </summary>
    void ShowMarks()
    {
        List<TData_GuildMark> rows = ConstGuild.GetGuildMarkDataListByGuildMarkType(mGuildMarkType);
        // Patterns and decorations are optional, so their list begins with "none".
        if (mGuildMarkType is eGuildMarkType.Pattern or eGuildMarkType.Decoration)
            rows.Insert(0, new() { IconAtlas = "GuildEmblem_Atlas", IconSprite = "09_icon_none" });
        GUtil.FillRows(
            marks,
            rows,
            (row, mark) =>
                row.Get<CreateGuildMarkScrollItem>()
                    .SetMark(
                        mark,
                        mGuildMarkType,
                        mark.GuildMarkID == ChosenMark,
                        showPrice: !mIsFirst || mGuildMarkType == eGuildMarkType.Decoration,
                        () => SelectItem(mark)
                    )
        );
    }

    void ShowColors() =>
        GUtil.FillRows(
            colors,
            ConstGuild.GetDataListByGuildMarkType(mGuildMarkType),
            (row, color) =>
            {
                GUtilCore.GetChild<Sprite>(row, "spr_color").Color = MyUtil.StringToColor(color.Color_RGB);
                GUtilCore.SetActive(row, "Select", color.GuildMarkColorID == ChosenColor);
                GUtil.SetUIButtonOnClickEvent(row.Get<Button>(), () => SelectColor(color.GuildMarkColorID));
            }
        );

    int ChosenMark =>
        mGuildMarkType switch
        {
            eGuildMarkType.MainMark => mGuildMarkInfo.main_guild_mark_id,
            eGuildMarkType.Pattern => mGuildMarkInfo.pattern_id,
            eGuildMarkType.Decoration => mGuildMarkInfo.decoration_id,
            _ => mGuildMarkInfo.nationalflag_id,
        };

    int ChosenColor =>
        mGuildMarkType switch
        {
            eGuildMarkType.MainMark => mGuildMarkInfo.main_guild_mark_color_id,
            eGuildMarkType.Pattern => mGuildMarkInfo.pattern_color_id,
            _ => 0,
        };

    // ---- Choosing

    public void SelectItem(TData_GuildMark row)
    {
        var mark = mGuildMarkInfo;
        // A flag stands alone: taking a record with just the flag clears the other parts and
        // colours. The other way round, a real part removes the flag, but "none" with id 0 leaves
        // it.
        if (mGuildMarkType == eGuildMarkType.NationalFlag)
            Take(new() { nationalflag_id = row.GuildMarkID });
        else
        {
            if (row.GuildMarkID > 0)
                mark.nationalflag_id = 0;
            // The id is stored before a colour is picked below, because SelectColor ignores a
            // colour while ChosenMark is 0. A colour chosen earlier stays: a pattern dropped for
            // "none" and then replaced by another keeps it.
            switch (mGuildMarkType)
            {
                case eGuildMarkType.MainMark:
                    mark.main_guild_mark_id = row.GuildMarkID;
                    break;
                case eGuildMarkType.Pattern:
                    mark.pattern_id = row.GuildMarkID;
                    break;
                default:
                    mark.decoration_id = row.GuildMarkID;
                    break;
            }
        }
        // Start with a random colour.
        if (row.GuildMarkID > 0 && ChosenColor == 0 && ConstGuild.GetDataListByGuildMarkType(mGuildMarkType) is { Count: > 0 } palette)
            SelectColor(palette[GUtilCore.Rand(0, palette.Count)].GuildMarkColorID);
        ShowMarks();
        UpdateBtn();
    }

    void SelectColor(int id)
    {
        // A colour needs a part to go on. For a decoration or flag nothing is stored below.
        if (ChosenMark == 0)
            return;
        if (mGuildMarkType == eGuildMarkType.MainMark)
            mGuildMarkInfo.main_guild_mark_color_id = id;
        else if (mGuildMarkType == eGuildMarkType.Pattern)
            mGuildMarkInfo.pattern_color_id = id;
        ShowColors();
        UpdateBtn();
    }

    void UpdateBtn()
    {
        ConstGuild.SetGuildMark(GuildMark, mGuildMarkInfo);
        // A first emblem costs its decoration only, a later one the changed parts. OnClick_Ok
        // reuses this number instead of computing it again.
        mNeedTolen = mIsFirst ? PriceOf(mGuildMarkInfo.decoration_id) : PriceOfChange();
        Cash.SetActive(mNeedTolen > 0);
        txt_count.Text = GUtilCore.NumberToCommaText(mNeedTolen);
        GUtil.SetUILabelColor(txt_count, GetCurrencyTotalTolen() >= mNeedTolen);
        WhyNot.Set(btn_ok, HasSign, "UI_Guild_Emblem_NoSign");
    }

    /// <summary>Every emblem needs a sign or a flag.</summary>
    bool HasSign => mGuildMarkInfo.main_guild_mark_id > 0 || mGuildMarkInfo.nationalflag_id > 0;

    static int PriceOf(int id) => GExcelTableMgr.GuildMarkTable.TryGetData(id)?.TolenCost ?? 0;

    /// <summary>The price of the parts that differ from the guild's current emblem. A flag replaces all other parts.</summary>
    int PriceOfChange()
    {
        // Colours are not compared, so a change of colour alone is free. If main sign and pattern
        // change at 50 and 30 while the decoration stays, the price is 80; a newly chosen flag
        // costs just its own price.
        if (ConstGuild.GetMyGuildInfo().guild_mark_info is not { } now)
            return 0;
        var wanted = mGuildMarkInfo;
        if (wanted.nationalflag_id != now.nationalflag_id && GExcelTableMgr.GuildMarkTable.IsValidData(wanted.nationalflag_id))
            return PriceOf(wanted.nationalflag_id);
        return (wanted.main_guild_mark_id == now.main_guild_mark_id ? 0 : PriceOf(wanted.main_guild_mark_id))
            + (wanted.pattern_id == now.pattern_id ? 0 : PriceOf(wanted.pattern_id))
            + (wanted.decoration_id == now.decoration_id ? 0 : PriceOf(wanted.decoration_id));
    }

    [Callable]
    public void OnClick_Ok()
    {
        if (!ConstUtil.CanPay(eCurrencyType.Currency_BlueTolen, mNeedTolen))
            return;
        if (!HasSign)
            return;
        // A copy, because the editor continues to change its own record.
        var chosen = new GUILD_MARK_INFO
        {
            main_guild_mark_id = mGuildMarkInfo.main_guild_mark_id,
            main_guild_mark_color_id = mGuildMarkInfo.main_guild_mark_color_id,
            pattern_id = mGuildMarkInfo.pattern_id,
            pattern_color_id = mGuildMarkInfo.pattern_color_id,
            decoration_id = mGuildMarkInfo.decoration_id,
            nationalflag_id = mGuildMarkInfo.nationalflag_id,
        };
        // For a new guild nothing is sent here: the emblem and its price go to PopupCreateGuild,
        // and if that popup was closed meanwhile, the choice is dropped.
        if (!mIsFirst)
            GamePacket.instance.SendReq_ChangeGuildMark(chosen);
        else if (PopupCreateGuild.IsOpen && PopupUIWnd.TryGetPopupUI<PopupCreateGuild>(nameof(PopupCreateGuild)) is var popup)
        {
            popup.SetGuildMark(chosen);
            popup.SetTolen(mNeedTolen);
        }
        CloseSelf();
    }
}

/// <summary>List row for a part of an emblem, like a pattern.</summary>
public sealed class CreateGuildMarkScrollItem : Component
{
    public Sprite spr_icon;
    public SceneObject spr_select,
        Cash;
    public Label txt_count;

    public void SetMark(TData_GuildMark mark, eGuildMarkType type, bool selected, bool showPrice, Action choose)
    {
        // Real patterns use a sprite with the suffix _sq; the "none" row has id 0 and keeps its
        // plain name, so 09_icon_none stays as it is.
        GUtil.SetUISpriteAtlasSpr(
            spr_icon,
            mark.IconAtlas,
            mark.GuildMarkID > 0 && type == eGuildMarkType.Pattern ? mark.IconSprite + "_sq" : mark.IconSprite
        );
        spr_select.SetActive(selected);
        // A free part shows no price, even where prices are on.
        Cash.SetActive(showPrice && mark.TolenCost > 0);
        txt_count.Text = GUtilCore.NumberToCommaText(mark.TolenCost);
        GUtil.SetUIButtonOnClickEvent(Get<Button>(), choose);
    }
}
