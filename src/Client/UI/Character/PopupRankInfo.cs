using System.Globalization;

namespace Vandor.Client;

/// <summary>What each rank of my class brings.</summary>
public sealed class PopupRankInfo : BasePopup
{
    public UIScrollViewRecycle list;

    public void SetPopupRankInfo()
    {
        isCreatedOrSet();
        PopupUIMgr.instance.OpenPopup(Owner);
        list.Show(GExcelTableMgr.ClassRankStatTable.TryGetDataListById(ConstUtil.GetMyCharInfo()._classId) ?? [], Fill);
        list.ResetPosition();
    }

    static void Fill(SceneObject row, TData_ClassRankStat stats)
    {
        if (GExcelTableMgr.PlayerCharacterRankTable.TryGetData(stats.Rank) is { } rank)
        {
            GUtil.SetUISpriteAtlasSpr(row, "spr_icon", rank.IconAtlas, rank.IconSprite);
            GUtil.SetUILabelText(row, "txt_name", ConstUtil.GetLanguageText(rank.Name));
        }
        void Set(string name, int value) => GUtil.SetUILabelText(row, name, value.ToString("#,##0", CultureInfo.InvariantCulture));
        Set("txt_damage", stats.Damage);
        Set("txt_armor", stats.Armor);
        Set("txt_hp", stats.MaxHP);
        Set("txt_mp", stats.MaxMP);
    }

    [Callable]
    public void OnClick_Close() => CloseSelf();
}

/// <summary>A new name, for the one thing that gives it.</summary>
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
        // The name that was checked is the one that is sent.
        var (name, item) = (input_nickname.Text, mItemId);
        if (ConstUtil.IsNotPossibleName(name))
        {
            GameMsgCore.instance.Show_GameMsgBoxKey(Title, "SVR_ERROR_CHAR_WRONG_NAME");
            return;
        }
        GameMsgCore.instance.Show_GameMsgBoxKey(
            Title,
            "UI_Desc_NicknameChange_Repopup",
            eMsgBoxType.YesNo,
            (_, isYes) =>
            {
                if (!isYes)
                    return;
                GamePacket.instance.SendReq_RenameCharItem(item, name);
                CloseSelf();
            }
        );
    }

    [Callable]
    public void OnClick_CloseBtn() => CloseSelf();
}
