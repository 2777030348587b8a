/*
 * Lists the PK modes and shows the hero's alignment, points and grade. Opening the popup and
 * PopupRefresh both end in Refresh, which draws from the stored character info. Fill hands
 * OnClick_PKInfo to each row; a click on a row calls it with the row's mode, which is then stored,
 * sent to the server and followed by closing the popup.
 */
using System.Globalization;

namespace Vandor.Client;

/// <summary>Popup for choosing the PK mode, which decides which heroes my hero can attack. It also shows his alignment.</summary>
public sealed class PopupPKModeTypeInfo : ZonePopup<PopupPKModeTypeInfo>
{
    public UIScrollViewRecycle list;
    public Label txt_tendency,
        txt_point,
        txt_grade;
    public Sprite spr_grade;

    /// <summary>
    /// Built from the enum, so a new mode gets a row by itself, but it also needs an entry in
    /// PKModeTable for its icon and texts. PK_MODE_NONE is not offered as a choice.
    /// </summary>
    static readonly PK_MODE_TYPE[] Modes = [.. Enum.GetValues<PK_MODE_TYPE>().Where(static mode => mode != PK_MODE_TYPE.PK_MODE_NONE)];

    public override void OpenFromMenu() => ShowPopupPKInfo();

    public static void ShowPopupPKInfo()
    {
        if (!Self.Is(out var popup))
            return;
        popup.Show();
        popup.Refresh();
    }

    public override void PopupRefresh() => Refresh();

    public void Refresh()
    {
        if (GetCurrentPlayer() == null)
            return;
        list.Show(Modes, Fill);
        var who = GetMyCharInfo()._MyNetPlayerInfo;
        // An unknown type clears the text and passes the label's present color through, so the
        // assignment below leaves it as it is.
        var (key, color) = who._chaoticType switch
        {
            CHAOTIC_TYPE.CHAOTIC_NORMAL => ("UI_Bounty_TendencyType_Normal", COLOR_WHITE),
            CHAOTIC_TYPE.CHAOTIC_BOUNTYHUNTER => ("UI_Bounty_TendencyType_Lawful", COLOR_BLUE),
            CHAOTIC_TYPE.CHAOTIC_RENEGADE => ("UI_Bounty_TendencyType_Chaotic", COLOR_LIGHTRED),
            _ => ("", txt_tendency.Color),
        };
        txt_tendency.Text = key.Length == 0 ? "" : GetLanguageText(key);
        txt_tendency.Color = txt_point.Color = color;
        txt_point.Text = who._chaoticPoint.ToString(CultureInfo.InvariantCulture);
        // Without a table row for the grade, its icon and name stay as they were.
        if (GExcelTableMgr.PKBuffTable.TryGetData(ConstPvp.GetRenegadeStateID_fromPKBuffTable()) is not { } grade)
            return;
        GUtil.SetUISpriteAtlasSpr(spr_grade, "PVPUI_Atlas", grade.IconSprite);
        txt_grade.Text = GetLanguageText(grade.Name);
    }

    void Fill(SceneObject row, PK_MODE_TYPE mode) => row.Get<PopupPKModeTypeInfoScrollItem>().Show(mode, OnClick_PKInfo);

    /// <summary>Sets the mode at once, without waiting for the answer, which may correct it.</summary>
    public void OnClick_PKInfo(PK_MODE_TYPE pkModeType)
    {
        GetMyCharInfo().SetPKModeType(pkModeType);
        GamePacket.instance.SendReq_UpdatePKModeType(pkModeType);
        CloseSelf();
    }

    [Callable]
    public void OnClick_ShowPopupPKBuff() => PopupBountyHunterClass.ShowPopup();
}

/// <summary>List row for a PK mode.</summary>
public sealed class PopupPKModeTypeInfoScrollItem : Component
{
    public Sprite spr_icon;
    public Label txt_name,
        txt_desc;

    /// <summary>
    /// Null until Show has run; OnClick does nothing before that.
    /// </summary>
    Action<PK_MODE_TYPE> _chosen;

    public PK_MODE_TYPE _pkModeType { get; private set; }

    public void Show(PK_MODE_TYPE mode, Action<PK_MODE_TYPE> chosen)
    {
        (_pkModeType, _chosen) = (mode, chosen);
        // The chosen mode has its own background. It is set in both cases, since a reused row may
        // still have the other one.
        Get<Button>().NormalSprite = mode == GetMyCharInfo()._pkModeType ? "01_slot_04" : "01_wnd_02";
        // Mode and callback are stored by now, so a row without table data can still be clicked.
        if (GExcelTableMgr.PKModeTable.GetData((int)mode) is not { } row)
            return;
        spr_icon.SpriteName = row.IconSprite;
        (txt_name.Text, txt_desc.Text) = (GetLanguageText(row.Name), GetLanguageText(row.Descriptions));
    }

    [Callable]
    public void OnClick() => _chosen?.Invoke(_pkModeType);
}
