namespace Vandor.Client;

/// <summary>What people offer besides their words. Offers whose window doesn't exist aren't made.</summary>
public static class NpcCommands
{
    public static bool IsKnown(TData_EntityNpcCommand offer) => (eNpcCommandType)offer.NpcCommandType is eNpcCommandType.ExtraDialog or eNpcCommandType.Shop or eNpcCommandType.WarpByNPC;

    public static void Run(TData_EntityNpcCommand offer)
    {
        switch ((eNpcCommandType)offer.NpcCommandType)
        {
            case eNpcCommandType.ExtraDialog: PopupDialog.Open(offer.Parameter, static () => { }); break;
            case eNpcCommandType.Shop:
                GameUIWndMgr.instance.OpenWindow(eMenuType.Shop, false);
                if (ShopUIWnd.instance != null) ShopUIWnd.instance.ShowShopWindow(offer.Parameter, 0);
                break;
            case eNpcCommandType.WarpByNPC: GamePacket.instance.SendReq_MoveInstanceZone(offer.Parameter, -1); break;
        }
    }
}
