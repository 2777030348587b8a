/*
 * Pins down the race plan that is computed from a seed, and the simulator that hands out the
 * seeds. The first test compares whole plans with recorded numbers. The second sends a prepared
 * race several times through RaceTestNtfPacketSet and reads the resulting seeds from PetRaceMgr;
 * the preset keeps its seeds between sends, so the order of the calls matters.
 */
namespace Vandor.Client.Tests;

public sealed class PetRaceTests : ClientTest
{
    // Each client computes these numbers itself. If they differed, players would see different races.
    [Theory]
    [InlineData(
        5,
        9,
        1,
        3,
        123456789012345678,
        32.5f,
        new[] { 5 },
        new[] { 4.62121439f, 9.31062889f, 13.3118429f, 17.4835567f, 21.5064697f, 25.7773838f, 27.2773838f, 32.5f },
        new[] { 16.7471447f, 29.8442879f, 43.8514328f, 56.7485733f, 70.9157181f, 85.2228622f, 85.2228622f, 100.000008f }
    )]
    [InlineData(
        9,
        10,
        2,
        3,
        987654321098765432,
        30f,
        new[] { 6, 7 },
        new[]
        {
            3.37229919f,
            6.19649887f,
            9.35009861f,
            12.2741985f,
            15.0578985f,
            17.7578983f,
            20.6333981f,
            22.1333981f,
            25.1411972f,
            26.6411972f,
            29.9999962f,
        },
        new[]
        {
            10.2199993f,
            22.5299988f,
            32.7699966f,
            45.4399948f,
            57.7199936f,
            67.9899902f,
            78.6599884f,
            78.6599884f,
            89.0099869f,
            89.0099869f,
            99.9999847f,
        }
    )]
    [InlineData(
        3,
        6,
        0,
        1,
        7,
        31.25f,
        new int[0],
        new[] { 7.1968751f, 16.1468754f, 23.9000015f, 31.2500019f },
        new[] { 28.6200008f, 53.0200005f, 75.9300003f, 100f }
    )]
    public void ASeedGivesTheSameRaceOnEveryClient(
        int partMin,
        int partMax,
        int fallMin,
        int fallMax,
        long seed,
        float lap,
        int[] falls,
        float[] times,
        float[] ways
    )
    {
        // The arguments after the seed's bounds are a lap time, a distance of 100 and the 1.5 that
        // each fall lasts. A fall adds time but no way: in the first case the time goes from
        // 25.777 to 27.277 while the way stays at 85.22.
        var plan = ConstPetRace.PlanOf(new(0, partMin, partMax, fallMin, fallMax), lap, 100, seed, 1.5f);
        // The floats are compared without tolerance. Ends such as 100.000008 carry the rounding of
        // the sums, so even adding in another order could break this.
        Assert.Equal(times, plan.Select(part => part.mTotalTimeEnd));
        Assert.Equal(ways, plan.Select(part => part.mTotalDistEnd));
        var runs = 0;
        var fallen = new List<int>();
        foreach (var part in plan)
            if (part.mEventType == eRaceEventType.Falldown)
                fallen.Add(runs - 1);
            else
                runs++;
        Assert.Equal(falls, fallen);
    }

    [Fact]
    public void TheSimulatorRepeatsARaceOrCreatesANewOne()
    {
        long[] given = [0, ConstPetRace.RAND_MIN, ConstPetRace.RAND_MAX, ConstPetRace.RAND_MAX + 1];
        var preset = new RaceTestNtfPacketSet { bSendPacket = true };
        (preset.raceInfo.race_index, preset.raceInfo.race_status) = (4, (int)PET_RACE_STATUS.PET_RACE_STATUS_RACE);
        // The count is read before the runner is added, so the IDs run from 1 to 4.
        foreach (var seed in given)
            preset.raceInfo.pet_race_list.Add(
                new()
                {
                    runner_id = preset.raceInfo.pet_race_list.Count + 1,
                    race_seed = seed,
                    race_seedSpecified = true,
                }
            );
        long[] Play()
        {
            preset.SendPacket();
            // The seeds are copied into a new array, so a later race cannot change an earlier
            // result.
            return [.. PetRaceMgr._RaceInfo.curRaceRunnerList.Select(runner => runner.randomSeed)];
        }
        var first = Play();
        Assert.All(first, seed => Assert.InRange(seed, ConstPetRace.RAND_MIN, ConstPetRace.RAND_MAX));
        // Both bounds are valid seeds and stay as given, while RAND_MAX + 1 has to be replaced to
        // pass the range check above.
        Assert.Equal(given[1..3], first[1..3]);
        Assert.True(PetRaceMgr._RaceInfo is { existMyBetting: 4, isRacing: true } && !preset.bSendPacket);
        // Seeds drawn as replacements are kept, so sending again repeats the race until
        // bGenNewRandom asks for new ones.
        Assert.Equal(first, Play());
        preset.bGenNewRandom = true;
        Assert.NotEqual(first, Play());
        // The lap time was never set, and the copy must not mark it as set.
        Assert.False(preset.raceInfo.CopyGen().pet_race_list[0].lap_timeSpecified);
    }
}
