using System.IO.Compression;
using System.Net;

namespace Foundation.Tests.AssetManagement;

/// <summary>Hands out one bundle, which holds a single text file.</summary>
sealed class BundleServer : IDisposable
{
    readonly HttpListener m_listener = Loopback.Listen();
    readonly byte[] m_bundle;
    int m_requests;

    public BundleServer(string folder, string file, string text)
    {
        string zip = Path.Combine(folder, "bundle.zip");
        using (var archive = ZipFile.Open(zip, ZipArchiveMode.Create))
        using (var writer = new StreamWriter(archive.CreateEntry(file).Open())) writer.Write(text);
        m_bundle = File.ReadAllBytes(zip);
        Hash = BundleCache.ToText(BundleCache.HashOf(zip));
        Url = m_listener.Prefixes.First() + "bundle";
        Task.Run(Serve);
    }

    public string Url { get; }

    public string Hash { get; }

    /// <summary>How many requests fail before one is answered.</summary>
    public int Failures { get; set; }

    public int Requests => Volatile.Read(ref m_requests);

    public void Dispose() => m_listener.Close();

    async Task Serve()
    {
        while (m_listener.IsListening)
        {
            HttpListenerContext context;
            try { context = await m_listener.GetContextAsync(); }
            catch (Exception) when (!m_listener.IsListening) { return; }
            bool fails = Interlocked.Increment(ref m_requests) <= Failures;
            context.Response.StatusCode = fails ? 503 : 200;
            context.Response.Close(fails ? [] : m_bundle, willBlock: true);
        }
    }
}
