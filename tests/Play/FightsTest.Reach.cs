/*
 * Checks that attacks reach a monster from the full range that the skill table gives them. The
 * test goes through the skills of a class, and for one class also the shapes and pets, and passes
 * each to Hits with an action that uses it. Hits puts a single monster at the right distance,
 * attacks it and takes it away again, so that each attempt starts alike. Learn has to run at the
 * hero's birth, because the test reads its skills from the slots that Learn fills.
 */
using System.Numerics;
using Vandor.GameData;
using Vandor.LocalServer;

namespace Vandor.Play.Tests;

// The range of a hero's attacks.
public partial class FightsTest
{
    const int Slime = 1001,
        StoneGolem = 1005,
        Ranger = 4;

    /// <summary>Each skill is used once from its longest range, at a small and at a large monster that stand still. Every hero can use the
    /// shapes and the pets, so only one class tries them.</summary>
    [Theory, InlineData(1), InlineData(2), InlineData(3), InlineData(Ranger)]
    public void EachSkillHitsFromItsLongestRange(int hero)
    {
        using var game = new Game(static options => options.Born = Learn);
        game.SpareLine("The monster has to be hit within seconds.");
        game.Enter("Ash", hero);
        Clear(game);
        var (me, missed) = (GetCurrentPlayer(), new List<string>());
        for (var slot = 1; slot <= 7; slot++)
            Try(SkillPad.GetSkillIdFromSkillSlotList(slot), _ => MyJoystickMgr.SetSkillSlotButtonPressed(slot));
        if (hero == Ranger)
        {
            foreach (var shape in GExcelTableMgr.ItemChangeformSkillTable.dicData.Keys)
            {
                me.TrySend_CallChangeform(Get(shape), true);
                game.Until(() => me._isChangeformMonsterOrNPC && me._itemInfoChangeform.item_id == shape, "another shape");
                // The skill is read from the first slot only after the change, because the new
                // shape brings its own.
                Try(SkillPad.GetSkillIdFromSkillSlotList(1), static _ => MyJoystickMgr.SetSkillSlotButtonPressed(1));
            }
            foreach (var (pet, skills) in GExcelTableMgr.ItemPetSkillTable.dicData)
            {
                GamePacket.instance.SendReq_AttachCollectionItem(Get(pet).serial_number, 0);
                game.Until(() => me._isPetSummoned && me._petEntity._itemInfo.item_id == pet, "the pet");
                // A pet's skill lies under none of the hero's keys, so it is sent directly with
                // its target.
                foreach (var skill in skills)
                    Try(skill.SkillID, target => me._petEntity.TrySend_PetSkillCast(skill.SkillID, target));
            }
        }
        // The misses are collected and compared as text, so one failure names all of them, such as
        // "402 at 1005".
        Assert.Equal("", string.Join(", ", missed));

        void Try(int skill, Action<BaseEntity> use)
        {
            var range = GExcelTableMgr.SkillActiveTable.TryGetData(skill).FireRange;
            // Skills without a range have no edge to attack from and are left out.
            if (range > 0)
                foreach (var kind in (int[])[Slime, StoneGolem])
                {
                    // Each skill is used on two monsters in a row, so the client must forget its
                    // last use. Hits does the same for the server by clearing ReadyAt.
                    ConstSkill._skillInfoMgr.LastCastTimeClear(skill);
                    if (!Hits(game, kind, range, use))
                        missed.Add($"{skill} at {kind}");
                }
        }
        ITEM_INFO Get(int companion)
        {
            game.Server.Loop.Do(() => game.Server.Game.Of<Belongings>().Give(game.Hero(), (companion, 1), (30003, 5)));
            game.Until(() => ConstItem.GetItemInfoByItemId(companion) != null, "the companion");
            return ConstItem.GetItemInfoByItemId(companion);
        }
    }

    static void Learn(Character hero)
    {
        (hero.Level, hero.SkillSlots) = (30, 7);
        // The sixth slot is reserved for the ultimate skill.
        foreach (var (slot, n) in ((int, int)[])[(1, 0), (2, 1), (3, 2), (4, 3), (5, 4), (6, 6), (7, 5)])
        {
            // A skill's number is the class times 100 plus n. For class 2, the sixth slot gets 206
            // and the seventh 205.
            hero.Slots[slot] = hero.Class * 100 + n;
            hero.Skills.TryAdd(hero.Slots[slot], 1);
        }
    }

    /// <summary>Attacks from the edge of the range, and returns whether the attack reaches the monster. It may still miss.</summary>
    static bool Hits(Game game, int kind, float range, Action<BaseEntity> attack)
    {
        var (server, player, me) = (game.Server.Game, game.Hero(), GetCurrentPlayer());
        me.SetEntityPosImmediately(GetNavPos(Meadow));
        game.Settle(1);
        // Health, mana, rage and waiting times are restored first, so an attack can't fail because
        // of the one before it.
        var prey = game.Server.Loop.Ask(() =>
        {
            (player.Health, player.Mana, player.Rage) = (player.MaxHealth, player.MaxMana, 100);
            player.ReadyAt.Clear();
            server.Of<Levels>().TellVitals(player);
            var spawn = new TData_DisposeMob { DisposeID = 9999, Position = player.Position - new Vector3(range, 0, 0) };
            var prey = server.Of<Monsters>().Place(player.Zone!, spawn, server.Tables.EntityMonsterTable.TryGetData(kind)!);
            // The monster is held without end, or it could walk closer and spoil the distance.
            prey.HeldUntil = double.PositiveInfinity;
            // The client is told of the monster here, and the wait below depends on it.
            player.Tell(new PACKET_NTF_OBJECT_SPAWN { sync_object_list_info = new() { monster_sync_info = { Monsters.Seen(prey) } } });
            return prey;
        });
        game.Until(() => NetObjectMgr.instance.GetAIEntityByObjectId(prey.ObjectId) != null, "the monster");
        var target = NetObjectMgr.instance.GetAIEntityByObjectId(prey.ObjectId);
        // The range is measured to the edge of the monster, so its radius is added. The 0.05 keeps
        // rounding from putting the hero outside. A range of 10 and a radius of 1.5 place him
        // 11.45 from its middle.
        me.SetEntityPosImmediately(GetNavPos(target.Pos + new Vector3(range + target._hitRadius - 0.05f, 0, 0)));
        game.Settle(0.5);
        AutoPlayUtil.instance.SetAttackTargetEntity(target, eAutoTargetType.TouchFocus);
        var from = me.Pos;
        attack(target);
        // A monster that has taken a target was reached, even if the blow itself missed. It gets
        // three seconds to do so.
        for (var waited = 0.0; waited < 3 && prey.Target == null; waited += Clock.Delta)
            Frames.Step();
        var isHit = prey.Target != null;
        game.Until(() => me.IsState_Idle(), "the end of the attack");
        game.Settle(0.3);
        // After a leap, monsters must not strike him from where he doesn't stand.
        var known = game.Server.Loop.Ask(() => server.Of<Movement>().PlaceOf(player));
        // Either the hero is still within 1 of where he attacked, or the server has him within 0.5
        // of where the client shows him.
        Assert.True(IsInnerDistance(from, me.Pos, 1) || IsInnerDistance(known, me.Pos, 0.5f), $"{me.Pos}, the server has him at {known}");
        // Removing the monster on the server doesn't clear it from the client, so its death is
        // reported too, with the monster itself as the killer.
        game.Server.Loop.Do(() =>
        {
            player.Zone!.Monsters.Remove(prey);
            player.Tell(new PACKET_NTF_OBJECT_DEAD { object_id = prey.ObjectId, killer_object_id = prey.ObjectId });
        });
        game.Settle(1);
        return isHit;
    }
}
