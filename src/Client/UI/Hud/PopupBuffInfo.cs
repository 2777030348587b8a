namespace Vandor.Client;

/// <summary>What strengthens or weakens me now: its name, what it does, and how long still.</summary>
public sealed class PopupBuffInfo : ZonePopup<PopupBuffInfo>
{
    const int RowHeight = 58,
        Head = 64;

    public SceneObject list;
    public Sprite frame;

    List<NetBuffInfo> mDrawBuffList = [];

    public static void ShowPopupBuffInfo()
    {
        var popup = Self;
        if (popup == null)
            return;
        if (IsOpen)
        {
            Close();
            return;
        }
        popup.Show();
        popup.Refresh();
    }

    protected override void OnEnabled() => Repeat(Refresh, 1, 1);

    protected override void OnDisabled() => Cancel(Refresh);

    void Refresh()
    {
        if (ConstUtil.GetCurrentPlayer() == null)
            return;
        var all = ConstUtil.GetCurrentPlayer()._netObjectInfo._buffList;
        MainUIWnd.GetDrawBuffList(ref mDrawBuffList, ref all);
        MainUIWnd.CheckSameBuffException(ref mDrawBuffList);
        mDrawBuffList.RemoveAll(static buff => buff._buffData == null);
        if (mDrawBuffList.Count == 0)
        {
            Close();
            return;
        }
        frame.Height = Head + RowHeight * mDrawBuffList.Count;
        GUtil.FillRows(list, mDrawBuffList, Show);
    }

    static void Show(SceneObject row, NetBuffInfo buff)
    {
        var data = buff._buffData;
        GUtil.SetUISpriteAtlasSpr(row, "spr_icon", data.IconAtlas, data.IconSprite);
        GUtil.SetUILabelText(row, "txt_name", ConstUtil.GetLanguageText(data.Name));
        GUtil.SetUILabelText(row, "txt_desc", GameUtil.GetBuffInfoDescription(data, buff._buffInfo.skill_level));
        GUtil.SetUILabelText(
            row,
            "txt_remain_time",
            buff._realDestroyTime <= 0
                ? ""
                : ConstUtil.ChangeTimeSecToTwoString((int)MathF.Ceiling(Math.Max(0, buff._realDestroyTime - GUtilCore.GetRealTime())))
        );
    }
}
