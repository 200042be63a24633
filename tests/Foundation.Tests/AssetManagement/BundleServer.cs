using System.IO.Compression;
using System.Net;

namespace Foundation.Tests.AssetManagement;

/// <summary>Hands out one bundle, which holds a single text file.</summary>
sealed class BundleServer : IDisposable
{
    readonly HttpListener m_listener;
    readonly byte[] m_bundle;
    int m_requests;

    public BundleServer(string folder, string file, string text)
    {
        string zip = Path.Combine(folder, "bundle.zip");
        using (var archive = ZipFile.Open(zip, ZipArchiveMode.Create))
        using (var writer = new StreamWriter(archive.CreateEntry(file).Open())) writer.Write(text);
        m_bundle = File.ReadAllBytes(zip);
        Hash = BundleCache.ToText(BundleCache.HashOf(zip));
        m_listener = Loopback.Serve(Answer);
        Url = m_listener.Prefixes.First() + "bundle";
    }

    public string Url { get; }

    public string Hash { get; }

    /// <summary>How many requests fail before one is answered.</summary>
    public int Failures { get; set; }

    public int Requests => Volatile.Read(ref m_requests);

    public void Dispose() => m_listener.Close();

    void Answer(HttpListenerContext context)
    {
        bool fails = Interlocked.Increment(ref m_requests) <= Failures;
        context.Response.StatusCode = fails ? 503 : 200;
        context.Response.Close(fails ? [] : m_bundle, willBlock: true);
    }
}
