namespace Vandor.LocalServer;

/// <summary>Server feature: regeneration of health and mana, experience, and new levels.</summary>
sealed class Levels : Feature
{
    readonly Buffs _buffs = null!;
    readonly CollectionSets _collectionSets = null!;
    readonly Combos _combos = null!;
    readonly Companions _companions = null!;
    readonly Friends _friends = null!;
    readonly Mail _mail = null!;
    readonly Masteries _masteries = null!;
    readonly Missions _missions = null!;
    readonly Rented _rented = null!;
    readonly Stats _stats = null!;
    readonly Using _using = null!;

    public void TellVitals(Player player)
    {
        List<STAT_INFO> stats =
        [
            Stats.InfoOf(STAT_TYPE.HP, player.Health),
            Stats.InfoOf(STAT_TYPE.Shield, Buffs.ShieldOf(player)),
            Stats.InfoOf(STAT_TYPE.MP, player.Mana),
            Stats.InfoOf(STAT_TYPE.Rage, player.Rage),
        ];
        player.Tell(new PACKET_ACK_CHAR_STAT { stat_list = { stats } });
        player.Zone!.Tell(new PACKET_NTF_OBJECT_STAT { object_id = player.ObjectId, stat_list = { stats[0], stats[1] } }, except: player);
    }

    public void Recover(Player player)
    {
        if (player.Dead || !player.Sees)
            return;
        var second = (int)Now != (int)(Now - GameServer.Step);
        if (!second)
            return;
        _buffs.EndBuffs(player);
        _buffs.Fester(player);
        if (player.Dead)
            return;
        _combos.EndCombo(player);
        _companions.EndShape(player);
        _rented.EndRented(player);
        _collectionSets.LookThroughSets(player);
        var calm = Now - player.Recent.FoughtAt > 6;
        var before = (player.Health, player.Mana, player.Rage);
        player.Health = Math.Min(
            player.MaxHealth,
            player.Health + player.MaxHealth * (calm ? 0.05f : 0.003f) + player.Stats[STAT_TYPE.HPRegen]
        );
        player.Mana = Math.Min(player.MaxMana, player.Mana + player.MaxMana * (calm ? 0.06f : 0.02f) + player.Stats[STAT_TYPE.MPRegen]);
        if (calm)
            player.Rage = Math.Max(0, player.Rage - 4);
        if (before != (player.Health, player.Mana, player.Rage))
            TellVitals(player);
    }

    /// <summary>Level at which a hero earns a reward for his whole account.</summary>
    const int GrownUp = 10;

    /// <summary>Whether the hero can still gain experience. At the highest level and mastery he can't.</summary>
    public bool MayLearn(Character character) => character.Level < Setting("MaxLevel") || _masteries.MayLearn(character);

    /// <summary>Adds experience, and everything that a new level brings.</summary>
    public void GainExperience(Player player, long gained)
    {
        var character = player.Character!;
        var level = character.Level;
        if (character.Level >= Setting("MaxLevel"))
            _masteries.GainMastery(character, gained);
        else
            character.Experience += gained;
        while (
            character.Level < Setting("MaxLevel")
            && Tables.PlayerCharacterLevelTable.TryGetData(character.Level) is { RequireExp: > 0 } row
            && character.Experience >= row.RequireExp
            && Tables.PlayerCharacterLevelTable.IsValidData(character.Level + 1)
        )
        {
            character.Experience -= row.RequireExp;
            character.Level++;
        }
        // Experience beyond the last level counts towards mastery.
        if (character.Level >= Setting("MaxLevel") && character.Experience > 0)
        {
            _masteries.GainMastery(character, character.Experience);
            character.Experience = 0;
        }
        player.Tell(
            new PACKET_ACK_CHAR_GRADE
            {
                grade_info = Characters.GradeOf(character),
                mastery_stat_point_list = { Masteries.MasteryPointsOf(character) },
            }
        );
        // Even without a new level there may be something to learn: the class may have got new skills since the hero reached theirs.
        var learns = LearnNew(character);
        if (level == character.Level)
        {
            if (learns)
                _using.TellSkills(player);
            return;
        }
        _stats.Calculate(player);
        // A new level doesn't revive a dead hero: his client would go on showing him dead.
        if (!player.Dead)
            (player.Health, player.Mana) = (player.MaxHealth, player.MaxMana);
        _stats.TellStats(player);
        player.Zone!.Tell(
            new PACKET_NTF_OBJECT_GRADE { object_id = player.ObjectId, grade_info = Characters.GradeOf(character) },
            except: player
        );
        _friends.TellPresence(character);
        if (learns)
            _using.TellSkills(player);
        if (level < GrownUp && character.Level >= GrownUp)
            _mail.Post(character, LetterKind.AccountGift, (24001, 2));
        _missions.Reach(player, Merit.Level, character.Level);
    }

    /// <summary>Adds the skills of the hero's level that he doesn't have yet. True if there were any.</summary>
    bool LearnNew(Character character)
    {
        var known = character.Skills.Count;
        foreach (var row in Tables.ClassSkillTable.arrayData)
            if (row.ClassID == character.Class && row.LearnSkillLevel <= character.Level)
                character.Skills.TryAdd(row.SkillID, 1);
        return character.Skills.Count > known;
    }
}
