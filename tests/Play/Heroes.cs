#nullable disable
using Vandor.GameData;

namespace Vandor.Play.Tests;

/// <summary>Sample heroes for looking at windows: with nothing, with many items, and with company.</summary>
static class Heroes
{
    const int Gold = 1,
        LastQuest = 24;

    /// <summary>For each sample: how its saved hero is prepared, and what is done after he has entered the world.</summary>
    static readonly Dictionary<string, (Action<Character> Born, Action<Game> Comes)> Samples = new()
    {
        ["new"] = (static _ => { }, static _ => { }),
        ["rich"] = (
            static hero => (hero.Level, hero.Quest, hero.BoughtBagSlots) = (30, LastQuest, 100),
            static game => Give(game, static row => row.RequireClassID is 0 or 1 && row.ItemID % 3 != 0, 40)
        ),
        ["full"] = (
            static hero => (hero.Level, hero.Quest, hero.BoughtBagSlots) = (60, LastQuest, 240),
            static game =>
            {
                Give(game, static _ => true, int.MaxValue);
                Dress(game);
            }
        ),
        ["alone"] = (Grown, static _ => { }),
        ["master"] = (Grown, Found),
    };

    public static IEnumerable<string> Names => Samples.Keys;

    /// <summary>Starts a game with this hero in his zone.</summary>
    public static Game Wake(string hero, eLanguage language, IPlatform platform = null)
    {
        var (born, comes) = Samples[hero];
        var game = new Game(options => (options.Born, options.People) = (born + Learn, hero == "alone" ? 0 : 24), platform);
        SelectLanguageUI.Speak((int)language);
        game.Create("Ash");
        game.Until(() => Globals.isEnteredZone && GetCurrentPlayer() != null, "his zone");
        comes(game);
        // Wait until all notices about the hero's new items are gone.
        game.Settle(8);
        PopupUIMgr.instance.CloseAllPopup();
        if (PopupUIWnd.Existing(nameof(PopupQuickEquip)).Is(out var offer))
            offer.SetActive(false);
        return game;
    }

    /// <summary>A hero who has finished the story, so that all windows are unlocked.</summary>
    static void Grown(Character hero) => (hero.Level, hero.Quest) = (30, LastQuest);

    /// <summary>Gives the hero the skills of his level and puts them on the battle pad.</summary>
    static void Learn(Character hero)
    {
        foreach (var skill in GExcelTableMgr.ClassSkillTable.arrayData.OrderBy(static row => row.LearnSkillLevel))
            if (skill.ClassID == hero.Class && skill.LearnSkillLevel <= hero.Level && hero.Skills.TryAdd(skill.SkillID, 1))
                if (skill.IsPreviewable == 1 && !ConstSkill.IsUltimate(skill.SkillID) && hero.Slots.Count < hero.SkillSlots)
                    hero.Slots[hero.Slots.Count + 1] = skill.SkillID;
    }

    /// <summary>Gives the hero much gold, and up to this many items of each type.</summary>
    static void Give(Game game, Func<TData_Item, bool> wanted, int ofEach)
    {
        var things = GExcelTableMgr
            .ItemTable.arrayData.Where(row => row.ItemType != (int)eItemType.Currency && wanted(row))
            .GroupBy(row => row.ItemType)
            .SelectMany(kind => kind.Take(ofEach))
            .Select(row => new Thing(row.ItemID, Math.Max(1, row.MaxStackAmount - 1)))
            .Concat(
                GExcelTableMgr
                    .ItemTable.arrayData.Where(row => row.ItemType == (int)eItemType.Currency)
                    .Select(row => new Thing(row.ItemID, 12_345_678))
            )
            .ToList();
        var player = game.Hero("Ash");
        game.Server.Loop.Do(() =>
        {
            foreach (var thing in things)
                if (game.Server.Game.Of<Belongings>().HasRoom(player.Character, thing))
                    game.Server.Game.Of<Belongings>().Give(player, thing);
        });
    }

    /// <summary>Equips gear in all slots, and wings and a hat, which make the model larger than the hero himself.</summary>
    static void Dress(Game game)
    {
        const int wings = 52002,
            hat = 53011;
        ITEM_INFO Held(int id) => ConstItem.GetCurrentItemList().Find(item => item.item_id == id);
        game.Until(() => Held(wings) != null && Held(hat) != null, "wings and a hat");
        GamePacket.instance.SendReq_AttachCollectionItem(Held(wings).serial_number, 0);
        GamePacket.instance.SendReq_AttachCostumeItem(Held(hat).serial_number);
        for (var slot = eEquipmentType.Weapon; slot <= eEquipmentType.Belt; slot++)
            if (ConstItem.GetBetterEquipment(slot) is { } better)
            {
                GamePacket.instance.SendReq_AttachEquipmentItem(better.serial_number);
                game.Settle(0.2);
            }
    }

    static void Found(Game game)
    {
        Give(game, static row => row.RequireClassID is 0 or 1, 5);
        game.Until(() => ConstItem.GetCurrency(Gold) > 0, "his money");
        GamePacket.instance.SendReq_CreateGuild(
            "Embers",
            new GUILD_MARK_INFO { main_guild_mark_id = 1 },
            GUILD_JOIN_REQUIREMENT_TYPE.GUILD_JOIN_REQUIREMENT_AUTO
        );
        game.Until(() => GetMyCharInfo()._guildInfo.guild_basic_info?.guild_name == "Embers", "a guild of his own");
    }
}
