using System.Globalization;
using System.Text;
using System.Text.Json;

namespace Foundation.Timing;

/// <summary>
/// All times in the player's save, whatever they belong to: numbers whose names are marked with <see cref="SavedTimeAttribute"/>. Each
/// is remembered with the moment by which it was written, since that tells which ones a wrong clock has made.
/// </summary>
sealed class SavedTimes
{
    const string WrittenKey = "game_clock_times";
    const int ShortestLength = 12, MillisecondsLength = 13, TicksLength = 18;

    Dictionary<string, long> m_writtenBy = ReadWritten();

    delegate long Change(string id, long timeMs);

    /// <summary>Times that weren't there at the last call were written since then, by that moment.</summary>
    public void Learn(long writtenByMs) => Update((entry, timeMs) => (timeMs, m_writtenBy.GetValueOrDefault(entry, writtenByMs)));

    /// <summary>Moves the times that were written after that moment.</summary>
    /// <param name="nowMs">From here on they count as written now.</param>
    public void Move(long byMs, long writtenAfterMs, long nowMs) => Update((entry, timeMs) =>
        m_writtenBy.GetValueOrDefault(entry, long.MaxValue) is var writtenByMs && writtenByMs <= writtenAfterMs
            ? (timeMs, writtenByMs) : (timeMs + byMs, nowMs));

    /// <summary>
    /// Lets whatever claims to begin in the future begin now, and end as much earlier. It comes from another device whose clock is
    /// ahead, or from a version that didn't notice a wrong clock.
    /// </summary>
    public static void PullBack(long nowMs)
    {
        foreach (string key in Keys())
        {
            long latestStartMs = 0;
            Rewrite(key, (id, timeMs) =>
            {
                if (IsStart(id)) latestStartMs = Math.Max(latestStartMs, timeMs);
                return timeMs;
            });
            if (latestStartMs > nowMs) Rewrite(key, (_, timeMs) => timeMs + nowMs - latestStartMs);
        }
    }

    static Dictionary<string, long> ReadWritten()
    {
        try { return JsonSerializer.Deserialize<Dictionary<string, long>>(Config.Get(WrittenKey, "{}", ConfigFlags.NoSync)) ?? []; }
        catch (JsonException) { return []; }
    }

    /// <summary>The id of a value of its own ends in a dot.</summary>
    static bool IsStart(string id) => id.AsSpan().TrimEnd('.') is var name
        && (name.EndsWith("StartMs", StringComparison.Ordinal) || name.EndsWith("StartTimeMs", StringComparison.Ordinal));

    static string EntryOf(string id, long timeMs) => $"{id}={timeMs}";

    static List<string> Keys()
    {
        var keys = new List<string>();
        Config.GetKeys(keys);
        keys.RemoveAll(static key => key.StartsWith(GameClock.KeyPrefix, StringComparison.Ordinal));
        return keys;
    }

    void Update(Func<string, long, (long TimeMs, long WrittenByMs)> change)
    {
        var writtenBy = new Dictionary<string, long>(m_writtenBy.Count);
        foreach (string key in Keys())
        {
            Rewrite(key, (id, timeMs) =>
            {
                var (changedMs, writtenByMs) = change(EntryOf(id, timeMs), timeMs);
                writtenBy[EntryOf(id, changedMs)] = writtenByMs;
                return changedMs;
            });
        }

        m_writtenBy = writtenBy;
        Config.Set(WrittenKey, JsonSerializer.Serialize(m_writtenBy), ConfigFlags.NoSync);
    }

    static void Rewrite(string key, Change change)
    {
        // Settings that come with the game or from the server aren't the player's.
        if (!Config.TryGetReaderRepo(key, out var reader) || reader is not IConfigWriter || reader.RequiredReadFlags == ConfigFlags.None)
            return;
        if (!reader.TryRead(key, out string? text) || text.Length < ShortestLength) return;
        string changed = Rewrite(key, text, change);
        if (changed == text) return;

        uint flags = ConfigFlags.Override | ConfigFlags.Persistent | reader.RequiredReadFlags;
        if (long.TryParse(changed, CultureInfo.InvariantCulture, out long number) && text.Length < TicksLength)
            Config.Set(key, number, flags);
        else Config.Set(key, changed, flags);
    }

    static string Rewrite(string key, string text, Change change)
    {
        StringBuilder? result = null;
        var (name, copied) = (default(Range), 0);
        for (int at = 0; at < text.Length;)
        {
            int end = EndOfToken(text, at);
            if (text[at] == '"' && end - at > 1) name = (at + 1)..(end - 1);
            else if (IsTime(text.AsSpan(at, end - at)) && SavedTimeNames.Contain(key, text.AsSpan()[name]))
            {
                long number = long.Parse(text.AsSpan(at, end - at), CultureInfo.InvariantCulture);
                bool isTicks = end - at == TicksLength;
                long timeMs = isTicks ? (number - DateTime.UnixEpoch.Ticks) / TimeSpan.TicksPerMillisecond : number;
                long changedMs = change($"{key}.{text.AsSpan()[name]}", timeMs);
                if (changedMs != timeMs)
                {
                    result ??= new StringBuilder(text.Length);
                    result.Append(text, copied, at - copied)
                        .Append(number + (changedMs - timeMs) * (isTicks ? TimeSpan.TicksPerMillisecond : 1));
                    copied = end;
                }
            }

            at = end;
        }

        return result == null ? text : result.Append(text, copied, text.Length - copied).ToString();
    }

    /// <summary>A token is a string of JSON, a word or number, or a single other character.</summary>
    static int EndOfToken(string text, int start)
    {
        int end = start + 1;
        if (text[start] == '"')
        {
            while (end < text.Length && text[end] != '"') end += text[end] == '\\' ? 2 : 1;
            return Math.Min(end + 1, text.Length);
        }

        if (!IsWord(text[start])) return end;
        while (end < text.Length && IsWord(text[end])) end++;
        return end;
    }

    static bool IsWord(char c) => char.IsAsciiLetterOrDigit(c) || c is '_' or '-';

    /// <summary>A time between 1973 and 2128. Without its battery, a machine may begin in 1980 or 2000.</summary>
    static bool IsTime(ReadOnlySpan<char> token) => !token.ContainsAnyExceptInRange('0', '9') && token.Length switch
    {
        ShortestLength => token[0] != '0',
        MillisecondsLength => token[0] is >= '1' and <= '4',
        TicksLength => token[0] == '6',
        _ => false,
    };
}
