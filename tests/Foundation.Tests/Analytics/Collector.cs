using System.IO.Compression;
using System.Net;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Foundation.Tests;

/// <summary>
/// A local analytics collector. Like a real one it deduplicates events by id, and it can be made to fail like one.
/// </summary>
sealed class Collector : IDisposable
{
    /// <summary>A pseudo status: the connection is dropped without a response.</summary>
    public const int NoAnswer = 0;

    readonly HttpListener m_listener;
    readonly HashSet<string> m_ids = [];

    public Collector() => m_listener = Loopback.Serve(Receive);

    public string Address => m_listener.Prefixes.First();

    /// <summary>Chooses the status for a batch; its events count as accepted with 200 or <see cref="NoAnswer"/>.</summary>
    public Func<IReadOnlyList<int>, int> Answer { get; set; } = _ => 200;

    public string AnswerText { get; set; } = "";

    public string? ContentType { get; set; }

    /// <summary>The event numbers of each received batch, in order, whatever the response was.</summary>
    public List<int[]> Batches { get; } = [];

    /// <summary>The numbers of the accepted events.</summary>
    public List<int> Taken { get; } = [];

    /// <summary>How many events were received again after they had been accepted.</summary>
    public int Repeated { get; private set; }

    public List<JsonObject> Bodies { get; } = [];

    public List<WebHeaderCollection> Headers { get; } = [];

    public T Read<T>(Func<Collector, T> read)
    {
        lock (m_ids) return read(this);
    }

    public void Dispose() => m_listener.Close();

    void Receive(HttpListenerContext context)
    {
        try
        {
            int status = Take(context.Request);
            if (status == NoAnswer) context.Response.Abort();
            else Respond(context.Response, status);
        }
        catch (Exception e)
            when (e is IOException or InvalidDataException or HttpListenerException or JsonException or ObjectDisposedException)
        {
            // The sender was killed in the middle of the request.
            context.Response.Abort();
        }
    }

    void Respond(HttpListenerResponse response, int status)
    {
        response.StatusCode = status;
        response.ContentType = ContentType;
        response.Close(System.Text.Encoding.UTF8.GetBytes(AnswerText), willBlock: false);
    }

    int Take(HttpListenerRequest request)
    {
        using var body = new GZipStream(request.InputStream, CompressionMode.Decompress);
        var batch = JsonNode.Parse(body)!.AsObject();
        var events = batch.SelectMany(pair => pair.Value!.AsArray()).Select(evt => evt!.AsObject()).ToArray();
        int[] numbers = [.. events.Select(evt => (int?)evt["parameters"]!["number"] ?? -1)];
        lock (m_ids)
        {
            Batches.Add(numbers);
            Bodies.Add(batch);
            Headers.Add((WebHeaderCollection)request.Headers);
            int status = Answer(numbers);
            if (status is not (200 or NoAnswer)) return status;
            for (int i = 0; i < events.Length; i++)
            {
                if (m_ids.Add((string)events[i]["event_id"]!)) Taken.Add(numbers[i]);
                else Repeated++;
            }

            return status;
        }
    }
}
