using System.Text.Json;
using Engine.Loop;

namespace Foundation.Timing;

/// <summary>
/// Keeps a wrong clock from costing anybody anything. <see cref="Time.UtcNow"/> goes on evenly when the machine's clock is set,
/// also over restarts, so one that is wrong for a moment is never noticed. One that stays so is taken over, and the saved times
/// that the other clock has made move along: what is left of an hour or an event is the same before and after.
/// </summary>
public sealed class GameClock : Service<GameClock>
{
    internal const string KeyPrefix = "game_clock";

    const string ReadingKey = KeyPrefix + "_reading";

    /// <summary>The year 2128. A later reading is damaged.</summary>
    const long LatestMs = 5_000_000_000_000;

    /// <summary>For so long a changed clock may be an error that passes.</summary>
    static readonly TimeSpan s_settlingTime = TimeSpan.FromMinutes(15);

    /// <summary>After a boot, the network's time arrives within this, or takes long.</summary>
    static readonly TimeSpan s_firstMinute = TimeSpan.FromMinutes(1);

    SavedTimes m_times = null!;

    /// <summary>The last known correction of the wall clock, and when it came about, counted from the boot.</summary>
    TimeSpan m_correction, m_correctedAt;

    /// <summary>The game's time when it last ran before the machine booted.</summary>
    long m_beforeBootMs;

    static GameClock() => FreshStart.Add(static () => (MovedMs, SaveVersion, KnowsTimeOff) = (0, 0, true));

    /// <summary>
    /// False while the machine's clock can't tell yet how long it was off. The game's time then goes on from its last moment.
    /// </summary>
    public static bool KnowsTimeOff { get; private set; } = true;

    /// <summary>By how much the game's time was moved since the start. A time kept in memory moves along.</summary>
    public static long MovedMs { get; private set; }

    /// <summary>Changes when times in the save were moved. Whoever holds them in memory reads them again.</summary>
    public static int SaveVersion { get; private set; }

    /// <summary>Behind the cloud save, whose values hide those on the disk, and before all who read a time.</summary>
    public override int ExecutionOrder => -100_005;

    static SteadyClock Clock => Time.WallClock;

    static long NowMs => TimeUtility.UnixMilliseconds;

    /// <summary>The machine has just booted, and the network may still change its clock.</summary>
    static bool MayBeSynchronizedSoon => Clock.IsSynchronized == false && Clock.SinceBoot < s_firstMinute;

    /// <summary>Set by the network, put right after a boot that had left it behind, or no longer a passing error.</summary>
    bool IsMachineRight => Clock.IsSynchronized == true
        || (!KnowsTimeOff && Clock.Correction < TimeSpan.Zero && !MayBeSynchronizedSoon)
        || Clock.SinceBoot - m_correctedAt >= s_settlingTime;

    public override void OnCreate()
    {
        base.OnCreate();
        m_times = new SavedTimes();
        if (ReadLast() is { } last)
        {
            m_times.Learn(last.GameMs);
            GoOnFrom(last);
        }
        else
        {
            m_beforeBootMs = NowMs;
            m_times.Learn(NowMs);
        }

        SavedTimes.PullBack(NowMs);
        GlobalSave.CurrentFile.Saving += StoreReading;
        StoreReading();
    }

    public override void OnUpdate()
    {
        var correction = Clock.Correction;
        if (correction != m_correction)
        {
            (m_correction, m_correctedAt) = (correction, Clock.SinceBoot);
            KnowsTimeOff |= correction == TimeSpan.Zero;

            // After a boot it tells that the clock was set, and not just off for so long.
            StoreReading();
        }

        if (correction != TimeSpan.Zero && IsMachineRight) FollowMachine();
    }

    /// <summary>Call it when the save was replaced by that of another device, whose clock may be wrong, or this one's.</summary>
    public static void OnSaveReplaced()
    {
        SavedTimes.PullBack(NowMs);
        SaveVersion++;
    }

    static Reading? ReadLast()
    {
        try
        {
            var reading = JsonSerializer.Deserialize<Reading>(Config.Get(ReadingKey, "null", ConfigFlags.NoSync));
            return reading is { GameMs: > 0 and < LatestMs, MachineMs: > 0 and < LatestMs } ? reading : null;
        }
        catch (JsonException) { return null; }
    }

    void GoOnFrom(Reading last)
    {
        // Whatever happened to the clock since the program's first frame is part of the time away.
        Clock.Correction = TimeSpan.Zero;
        (m_beforeBootMs, KnowsTimeOff) = (last.BeforeBootMs, last.KnowsTimeOff);
        var passed = Clock.SinceBoot - TimeSpan.FromMilliseconds(last.SinceBootMs);
        bool isSameBoot = last.BootId.Length > 0 && last.BootId == Clock.BootId && passed >= TimeSpan.Zero;
        if (isSameBoot) GoOnInSameBoot(last, passed);
        else GoOnAfterBoot(last);
        m_correction = Clock.Correction;
        if (m_correction != TimeSpan.Zero && IsMachineRight) FollowMachine();
    }

    void GoOnInSameBoot(Reading last, TimeSpan passed)
    {
        var lastCorrection = TimeSpan.FromMilliseconds(last.GameMs - last.MachineMs);
        var correction = TimeSpan.FromMilliseconds(last.GameMs - NowMs) + passed;
        var tolerance = SteadyClock.ToleranceOver(passed);
        bool isUnchanged = (correction - lastCorrection).Duration() <= tolerance;
        m_correctedAt = isUnchanged ? TimeSpan.FromMilliseconds(last.CorrectedAtMs) : Clock.SinceBoot;
        if (correction.Duration() > tolerance) Clock.Correction = correction;
        else KnowsTimeOff = true;
    }

    /// <summary>
    /// Only the machine's clock tells how long it was off. It is believed unless that would be less than nothing, or the network
    /// may still change it.
    /// </summary>
    void GoOnAfterBoot(Reading last)
    {
        m_correctedAt = Clock.SinceBoot;
        long machineMs = NowMs, lastMs = last.GameMs;
        bool isAsLast = machineMs >= last.MachineMs, isAsGame = machineMs >= last.GameMs;
        bool wasSetForGood = isAsLast && last.GameMs != last.MachineMs && (!isAsGame || last.MachineMs > last.GameMs);
        if (wasSetForGood)
        {
            Clock.Correction = TimeSpan.FromMilliseconds(last.GameMs - last.MachineMs);
            FollowMachine();
            lastMs = last.MachineMs;
        }

        m_beforeBootMs = lastMs;
        KnowsTimeOff = (isAsLast || isAsGame) && !MayBeSynchronizedSoon;
        if (!KnowsTimeOff) Clock.Correction = TimeSpan.FromMilliseconds(lastMs - machineMs);
    }

    /// <summary>Takes over the machine's date and time.</summary>
    void FollowMachine()
    {
        using var step = GlobalSave.BeginStep();
        long gameMs = NowMs, byMs = -(long)Clock.Correction.TotalMilliseconds;
        m_times.Learn(Math.Max(gameMs, m_beforeBootMs + 1));
        (Clock.Correction, m_correction) = (TimeSpan.Zero, TimeSpan.Zero);

        // What was written before the boot, by a clock that is right again, stays as it is.
        bool wasBehind = !KnowsTimeOff || Clock.IsSynchronized == true;
        long writtenAfterMs = byMs < 0 ? Math.Min(gameMs + byMs, m_beforeBootMs) : wasBehind ? m_beforeBootMs : 0;
        m_times.Move(byMs, writtenAfterMs, gameMs + byMs);
        SavedTimes.PullBack(gameMs + byMs);
        (m_beforeBootMs, KnowsTimeOff) = (Math.Min(m_beforeBootMs, gameMs + byMs), true);
        MovedMs += byMs;
        SaveVersion++;
        Log.Message($"[GameClock] Following the machine's clock, which is {TimeSpan.FromMilliseconds(byMs)} ahead.");
        StoreReading();
        GlobalSave.SaveToDisk();
    }

    /// <summary>Part of every save to the disk, so that it tells when the values beside it were written.</summary>
    void StoreReading()
    {
        long gameMs = NowMs;
        var reading = new Reading(gameMs, gameMs - (long)Clock.Correction.TotalMilliseconds,
            (long)Clock.SinceBoot.TotalMilliseconds, Clock.BootId, (long)m_correctedAt.TotalMilliseconds, m_beforeBootMs,
            KnowsTimeOff);
        GlobalSave.WriteString(ReadingKey, JsonSerializer.Serialize(reading));
    }

    sealed record Reading(
        long GameMs, long MachineMs, long SinceBootMs, string BootId, long CorrectedAtMs, long BeforeBootMs, bool KnowsTimeOff);
}
