/*
 * Shows the blocked players from the hero's data: PopupRefresh rebuilds the rows from that list,
 * and each row keeps the id that its button sends to the server.
 */
namespace Vandor.Client;

/// <summary>Popup that lists the blocked players, with a button to unblock each.</summary>
public sealed class PopupBlockList : ZonePopup<PopupBlockList>
{
    public UIScrollView2 list;
    public SceneObject txt_nobody;

    public override void PopupRefresh()
    {
        var blocked = GetMyCharInfo()._playerBlockInfoList;
        txt_nobody.SetActive(blocked.Count == 0);
        list.Show(blocked, static (row, block) => row.Get<SettingUIBlockScrollItem>().SetBlockInfo(block));
    }
}

public sealed class SettingUIBlockScrollItem : Component
{
    public RankBadge badge;
    public Label txt_name;

    long _charId;

    public void SetBlockInfo(BLOCK_PLAYER_INFO block)
    {
        if (block?.basic_info is not { } who)
            return;
        // Kept because the click handler gets no argument that says which player the row shows.
        _charId = who.char_id;
        SocialRows.ShowWho(badge, txt_name, who);
    }

    [Callable]
    public void OnClickDelete_charId() => GamePacket.instance.SendReq_RemoveBlockPlayer(_charId);
}
