/*
 * Trades coins for Tolens in either direction at one price, and gives its side only after Take or
 * Pay has succeeded, so a failed payment ends in an error and no goods.
 */
namespace Vandor.LocalServer;

// Coins of the market and of the race, for Tolens and back.
public sealed partial class GameServer
{
    const int ContentsCoin = 15,
        MostCoins = 30;

    void RouteCoins() =>
        _routes.On<PACKET_REQ_EXCHANGE_CONTENTS_COIN>(
            (player, request) =>
            {
                var answer = new PACKET_ACK_EXCHANGE_CONTENTS_COIN();
                // The price loses its fraction but is at least 1, in both directions: at a setting
                // of 0.5, three coins are worth 1 Tolen. For an amount outside the range it isn't
                // used.
                var tolens = Math.Max(1, (long)(Setting("ExchangeCost_Bluetolen_PerContentsToken") * request.amount));
                if (request.amount is < 1 or > MostCoins)
                    answer.result = Errors.CannotUse;
                else if (request.sell_coin)
                {
                    if (Take(player, (ContentsCoin, request.amount)))
                        Give(player, (BlueTolen, tolens));
                    else
                        answer.result = Errors.TooPoor;
                }
                else if (Pay(player, BlueTolen, tolens))
                    Give(player, (ContentsCoin, request.amount));
                else
                    answer.result = Errors.TooPoor;
                player.Tell(answer);
            }
        );
}
