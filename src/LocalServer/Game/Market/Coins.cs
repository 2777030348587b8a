/*
 * Trades coins for Tolens at one rate in both directions: the player's side is taken first, and
 * the other side is handed out only if Take or Pay succeeded.
 */
namespace Vandor.LocalServer;

/// <summary>Server feature: exchange of market and race coins for Tolens, and back.</summary>
sealed class Coins : Feature
{
    readonly Belongings _belongings = null!;

    public const int MostCoins = 30;

    public override void Answers() =>
        Routes.On<PACKET_REQ_EXCHANGE_CONTENTS_COIN>(
            (player, request) =>
            {
                var answer = new PACKET_ACK_EXCHANGE_CONTENTS_COIN();
                // Cut to whole Tolens but never below 1, so that no exchange is free: at a rate of
                // 0.5, 3 coins come to 1.5 and count as 1, and a single coin comes to 0.5 and
                // counts as 1, too.
                var tolens = Math.Max(1, (long)(Setting("ExchangeCost_Bluetolen_PerContentsToken") * request.amount));
                if (request.amount is < 1 or > MostCoins)
                    answer.result = Errors.CannotUse;
                else if (request.sell_coin)
                {
                    if (_belongings.Take(player, (ContentsCoin, request.amount)))
                        _belongings.Give(player, (BlueTolen, tolens));
                    else
                        answer.result = Errors.TooPoor;
                }
                else if (_belongings.Pay(player, BlueTolen, tolens))
                    _belongings.Give(player, (ContentsCoin, request.amount));
                else
                    answer.result = Errors.TooPoor;
                player.Tell(answer);
            }
        );
}
