namespace Vandor.LocalServer;

public sealed partial class Account
{
    /// <summary>Coupon codes that the account has used.</summary>
    public HashSet<string> Coupons { get; set; } = [];

    /// <summary>Times of the last attempts to enter a coupon code.</summary>
    public Queue<long> CouponsTyped { get; set; } = [];
}

public sealed partial class Character
{
    /// <summary>Ids of the tutorials that the hero has finished. Each gives its gift once.</summary>
    public HashSet<int> Lessons { get; set; } = [];
}

/// <summary>Server feature: gifts for coupon codes and for finished tutorials.</summary>
sealed class Gifts : Feature
{
    readonly Belongings _belongings = null!;
    readonly Gear _gear = null!;
    readonly Mail _mail = null!;

    const int CouponsAMinute = 5;

    public override void Answers()
    {
        Routes.On<PACKET_REQ_USE_COUPON>(
            (player, request) =>
                player.Tell(new PACKET_ACK_USE_COUPON { result = UseCoupon(player, (request.coupon_code ?? "").Trim().ToUpperInvariant()) })
        );
        Routes.On<PACKET_REQ_TUTORIAL_ITEM>((player, request) => BeginLesson(player, request.tutorial_id));
    }

    int UseCoupon(Player player, string code)
    {
        var recently = player.Account!.CouponsTyped;
        while (recently.TryPeek(out var typed) && typed <= Stamp - OneMinute)
            recently.Dequeue();
        if (recently.Count >= CouponsAMinute)
            return Errors.TooManyCoupons;
        recently.Enqueue(Stamp);
        if (!Options.Coupons.TryGetValue(code, out var gift) || !Tables.ItemTable.IsValidData(gift.Item))
            return Errors.WrongCoupon;
        if (!player.Account.Coupons.Add(code))
            return Errors.UsedCoupon;
        Accounts.Changed(player.Account);
        _mail.Post(player.Character!, LetterKind.Reward, gift);
        return 0;
    }

    public override void ClockSetBack()
    {
        foreach (var account in Accounts.All)
            account.CouponsTyped = new(account.CouponsTyped.Select(static typed => NoLater(typed)));
    }

    /// <summary>Starts the tutorial of a side quest or of one of its steps, but only once. The client itself requests those of the
    /// story.</summary>
    public void Teach(Player player, int lesson)
    {
        if (lesson == 0 || player.Character!.Lessons.Contains(lesson))
            return;
        // The tutorial on found gear needs an item that the client offers to equip.
        var slot = _gear.SlotOf(Tables.TutorialTable.TryGetData(lesson)?.GiveItemID ?? 0);
        if (slot == 0 || _gear.WornBy(player.Character).All(item => _gear.SlotOf(item.Item) != slot))
            BeginLesson(player, lesson);
    }

    void BeginLesson(Player player, int id)
    {
        var answer = new PACKET_ACK_TUTORIAL_ITEM { result = Errors.QuestNotReady };
        if (Tables.TutorialTable.TryGetData(id) is { } lesson)
        {
            (answer.result, answer.tutorial_id) = (0, lesson.TutorialID);
            if (player.Character!.Lessons.Add(lesson.TutorialID) && lesson.GiveItemID > 0)
                _belongings.Give(player, new Thing(lesson.GiveItemID, lesson.ItemAmount));
        }
        player.Tell(answer);
    }
}

static partial class Errors
{
    public const int WrongCoupon = 132012,
        UsedCoupon = 132013,
        TooManyCoupons = 132014;
}
