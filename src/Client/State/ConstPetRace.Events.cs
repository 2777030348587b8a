#nullable enable
namespace Vandor.Client;

/// <summary>Random number generator that makes all clients show the same race. It must not be replaced by Random: the distance between its
/// indices is special to the race.</summary>
public sealed class SubtractiveRandom
{
    const int MBIG = int.MaxValue,
        MSEED = 161803398;

    readonly int[] seedArray = new int[56];
    int inext,
        inextp = 31;

    public SubtractiveRandom(int seed)
    {
        var mj = MSEED - Math.Abs(seed);
        seedArray[55] = mj;
        var mk = 1;
        for (var i = 1; i < 55; i++)
        {
            var ii = 21 * i % 55;
            seedArray[ii] = mk;
            mk = mj - mk;
            if (mk < 0)
                mk += MBIG;
            mj = seedArray[ii];
        }
        for (var round = 0; round < 4; round++)
        for (var i = 1; i < 56; i++)
        {
            seedArray[i] -= seedArray[1 + (i + 30) % 55];
            if (seedArray[i] < 0)
                seedArray[i] += MBIG;
        }
    }

    public double Sample()
    {
        inext = inext + 1 == 56 ? 1 : inext + 1;
        inextp = inextp + 1 == 56 ? 1 : inextp + 1;
        var value = seedArray[inext] - seedArray[inextp];
        if (value < 0)
            value += MBIG;
        seedArray[inext] = value;
        return value * (1.0 / MBIG);
    }

    /// <summary>Random number from min up to, but not including, max.</summary>
    public int Next(int min, int max)
    {
        var range = (uint)(max - min);
        return range <= 1 ? min : min + (int)(uint)(Sample() * range);
    }
}

/// <summary>Random numbers from a seed of 18 digits. GetSeedRandom uses up two digits of the seed for each number; GetNextRandom draws from
/// the generator.</summary>
public sealed class SimpleRandom
{
    readonly long mRandomSeedOrigin;
    long mSeedRandom;

    public SubtractiveRandom mRandom { get; }
    public int randCount { get; private set; }

    public SimpleRandom(long seed)
    {
        mRandomSeedOrigin = mSeedRandom = seed;
        mRandom = new SubtractiveRandom((int)(seed % 100000000));
    }

    public int GetSeedRandom(int min, int max)
    {
        if (max - min < 1)
            return min;
        var digits = (int)(mSeedRandom % 100);
        mSeedRandom /= 100;
        randCount += 2;
        return min + digits % (max - min);
    }

    public int GetNextRandom(int vMin, int vMax) => mRandom.Next(vMin, vMax);

    public override string ToString() => mRandomSeedOrigin.ToString(System.Globalization.CultureInfo.InvariantCulture);
}

/// <summary>Section of a runner's race, or a fall. Distances are percentages of the track.</summary>
public sealed class RaceEvent(eRaceEventType eventType)
{
    public eRaceEventType mEventType = eventType;
    public float mTimeCur,
        mTimeMax,
        mDistMax,
        mTotalTimeBegin,
        mTotalTimeEnd,
        mTotalDistBegin,
        mTotalDistEnd;
    public bool mIsBegin,
        mIsEnd;
}

/// <summary>Table values for one final rank: how many sections and falls the race has. The upper bounds are exclusive.</summary>
public sealed class RaceRankRandomStat
{
    public int mRank { get; private set; }
    public int mPartTrackMin { get; private set; }
    public int mPartTrackMax { get; private set; }
    public int mFalldownMin { get; private set; }
    public int mFalldownMax { get; private set; }

    public RaceRankRandomStat(TData_PetRaceRankPattern row)
        : this(row.Track_RankIndex - 1, row.PartLapTrackMin, row.PartLapTrackMax, row.PartLapFalldownMin, row.PartLapFalldownMax) { }

    public RaceRankRandomStat(int rank, int partTrackMin, int partTrackMax, int FalldownMin, int FalldownMax)
    {
        mRank = rank;
        (mPartTrackMin, mPartTrackMax) = Range(partTrackMin, partTrackMax, ConstPetRace.MAX_PART_TRACK);
        (mFalldownMin, mFalldownMax) = Range(FalldownMin, FalldownMax, ConstPetRace.MAX_FALLDOWN);
    }

    static (int Min, int Max) Range(int min, int max, int most)
    {
        min = Math.Clamp(min, 0, most - 1);
        max = Math.Clamp(max, 0, most);
        return (min, min >= max ? min + 1 : max);
    }
}

// Calculates a runner's race from rank, time and seed. All clients must get exactly the same result, so keep the order of the sums and the
// rounding to float.
public static partial class ConstPetRace
{
    public const int MAX_PART_TRACK = 10,
        MAX_FALLDOWN = 5;
    public const float BASE_RATE_DIST = 0.9f,
        BASE_RATE_TIME = 0.9f;

    static List<RaceRankRandomStat>? _rankStat;

    public static List<RaceRankRandomStat>? RaceRankStat
    {
        get
        {
            if (_rankStat is null)
                LoadRaceRankStat();
            return _rankStat;
        }
    }

    public static void LoadRaceRankStat()
    {
        if (GExcelTableMgr.PetRaceRankPattern.arrayData is { Length: > 0 } rows)
            _rankStat = [.. rows.Select(row => new RaceRankRandomStat(row)).OrderBy(stat => stat.mRank)];
    }

    public static List<int> Build_IntList(int max) => [.. Enumerable.Range(0, Math.Max(0, max))];

    /// <summary>Random weights with a sum of 1, to divide the remaining time or distance unevenly.</summary>
    public static List<float> Build_DispersionList(int trackMax, SimpleRandom rand)
    {
        var marks = new List<float>();
        for (var k = 1; k < trackMax; k++)
            marks.Add(rand.GetNextRandom(10, 980) * 0.001f);
        marks.Add(1);
        marks.Sort();
        var before = 0f;
        for (var i = 0; i < marks.Count; i++)
            (marks[i], before) = (marks[i] - before, marks[i]);
        return marks;
    }

    /// <summary>Events of the runner who will finish at a rank; empty if the table has no pattern for the rank.</summary>
    public static void GeneratePetRaceRunnerEvent(
        out List<RaceEvent> lstRaceEvent,
        int rank,
        float totalLapTime,
        float totalDistance,
        long seedRand,
        float tmFalldownAni
    ) =>
        lstRaceEvent =
            RaceRankStat is { } stats && rank >= 0 && rank < stats.Count
                ? PlanOf(stats[rank], totalLapTime, totalDistance, seedRand, tmFalldownAni)
                : [];

    public static List<RaceEvent> PlanOf(
        RaceRankRandomStat stat,
        float totalLapTime,
        float totalDistance,
        long seedRand,
        float tmFalldownAni
    )
    {
        var lstRaceEvent = new List<RaceEvent>();
        var rand = new SimpleRandom(seedRand);
        var trackMax = rand.GetSeedRandom(stat.mPartTrackMin, stat.mPartTrackMax);
        var falls = rand.GetSeedRandom(stat.mFalldownMin, stat.mFalldownMax);

        // Falls happen in the second half, after different sections, and never after the last section.
        var half = (trackMax - 1) / 2;
        var order = Build_IntList(half);
        var count = Math.Max(0, Math.Min(half, falls));
        for (var i = 0; i < half; i++)
        {
            var j = rand.GetSeedRandom(0, half);
            (order[i], order[j]) = (order[j], order[i]);
        }
        var fallen = order.Take(count).Select(value => trackMax - half - 1 + value).Order().ToArray();

        var time = totalLapTime - count * tmFalldownAni;
        var (restTime, restDistance) = (time, totalDistance);
        var evenTime = time / trackMax * BASE_RATE_TIME;
        var evenDistance = totalDistance / trackMax * BASE_RATE_DIST;
        for (var i = 0; i < trackMax; i++)
        {
            lstRaceEvent.Add(new(eRaceEventType.Run));
            restTime -= evenTime;
            restDistance -= evenDistance;
        }
        var times = Build_DispersionList(trackMax, rand);
        var distances = Build_DispersionList(trackMax, rand);
        for (var i = 0; i < trackMax; i++)
        {
            lstRaceEvent[i].mTimeMax = evenTime + restTime * times[i];
            lstRaceEvent[i].mDistMax = evenDistance + restDistance * distances[i];
        }
        foreach (var part in fallen.Reverse())
            lstRaceEvent.Insert(part + 1, new(eRaceEventType.Falldown) { mTimeMax = tmFalldownAni });

        var (t, s) = (0f, 0f);
        foreach (var one in lstRaceEvent)
        {
            (one.mTotalTimeBegin, one.mTotalDistBegin) = (t, s);
            t += one.mTimeMax;
            s += one.mDistMax;
            (one.mTotalTimeEnd, one.mTotalDistEnd) = (t, s);
        }
        return lstRaceEvent;
    }
}

public enum eRaceEventType
{
    None,
    Run,
    Falldown,
}
