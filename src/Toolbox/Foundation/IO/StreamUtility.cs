namespace Foundation;

public static class StreamUtility
{
    /// <summary>
    /// Copies the source from its position on, and puts replacements in the place of byte patterns. Where several fit, the
    /// first of the list counts. What was replaced isn't searched again.
    /// </summary>
    public static async Task CopyWithReplacementAsync(Stream src, Stream dst,
        IReadOnlyList<(ReadOnlyMemory<byte> Pattern, ReadOnlyMemory<byte> Replacement)> byteReplacements, int bufferSize = 4096)
    {
        int longest = byteReplacements.Aggregate(1, static (longest, pair) => Math.Max(longest, pair.Pattern.Length));
        byte[] buffer = new byte[bufferSize + longest];
        int count = 0;
        int read;
        do
        {
            read = await src.ReadAsync(buffer.AsMemory(count));
            count += read;
            // The last bytes may begin a pattern that the next ones complete. So they wait for those.
            int end = read == 0 ? count : count - longest + 1;
            int copied = 0;
            int position = 0;
            while (position < end)
            {
                int found = FindMatch(byteReplacements, buffer.AsSpan(position, count - position));
                if (found < 0)
                {
                    position++;
                    continue;
                }

                await dst.WriteAsync(buffer.AsMemory(copied, position - copied));
                await dst.WriteAsync(byteReplacements[found].Replacement);
                copied = position += byteReplacements[found].Pattern.Length;
            }

            await dst.WriteAsync(buffer.AsMemory(copied, position - copied));
            buffer.AsSpan(position, count - position).CopyTo(buffer);
            count -= position;
        }
        while (read > 0);
    }

    static int FindMatch(
        IReadOnlyList<(ReadOnlyMemory<byte> Pattern, ReadOnlyMemory<byte> Replacement)> byteReplacements,
        ReadOnlySpan<byte> bytes)
    {
        for (int i = 0; i < byteReplacements.Count; i++)
        {
            var pattern = byteReplacements[i].Pattern.Span;
            if (!pattern.IsEmpty && bytes.StartsWith(pattern)) return i;
        }

        return -1;
    }
}
