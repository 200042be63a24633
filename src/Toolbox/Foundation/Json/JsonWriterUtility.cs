namespace Foundation;

/// <summary>
/// Lends out one reusable writer of compact JSON with a growing buffer, to one caller at a time. Main thread only.
/// </summary>
public static class JsonWriterUtility
{
    static readonly JsonWriter s_writer = new(new JsonWriterSettings { MaxDepth = 64 });
    static byte[] s_buffer = new byte[1024];

    public static JsonWriter GetWriter()
    {
        s_writer.Reset();
        s_writer.SetBuffer(s_buffer, Grow);
        return s_writer;
    }

    public static string GetStringAndRelease()
    {
        string text = s_writer.ToString();
        s_writer.Reset();
        return text;
    }

    static byte[] Grow(byte[] buffer, int requiredCapacity)
    {
        Array.Resize(ref buffer, Math.Max(requiredCapacity, 2 * buffer.Length));
        return s_buffer = buffer;
    }
}
