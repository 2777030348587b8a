/*
 * Shows what a purchase brought: a box effect if one applies, otherwise the plain list with an
 * offer to wear the items.
 */
namespace Vandor.Client;

// Results of purchases.
public sealed partial class GameScreen
{
    const int CardBox = 1,
        LevelBox = 2;

    public void ShowBought(List<ITEM_INFO> gained, List<TData_Goods> goods, int pointsMore)
    {
        if (ShopUIWnd.IsCreated())
            ShopUIWnd.instance._costumeItemBoard.RemoveBought(goods);
        if (gained.Count == 0)
            return;
        // A card box takes precedence over a level box. If the chosen effect can't be shown, the
        // plain list follows.
        var isShown = goods.Exists(static row => row is { IsRandomBoxResult: CardBox })
            ? PopupGachaEffect.TryShow(gained, goods[0], pointsMore)
            : goods.Exists(static row => row is { IsRandomBoxResult: LevelBox }) && PopupGachaEnchantEffect.TryShow(gained, goods[0]);
        if (isShown)
            return;
        ShowGained(gained, goods[^1]);
        OfferToWear(gained);
    }
}
