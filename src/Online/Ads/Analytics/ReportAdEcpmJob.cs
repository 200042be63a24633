/*
 * Carries one ad's value to the server as a persistent job. CanRun holds it back until there is a
 * connection and a player id; RunAsync then sends the report and signals the outcome through
 * exceptions.
 */
using DorvoBrumo.Backend;
using Foundation.WorkScheduling;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Ads;

/// <summary>Tells the server what the first interstitial of this install was worth.</summary>
public sealed class ReportAdEcpmJob : IPersistentJob
{
    public const string Key = "ReportAdEcpmJob";

    public double Ecpm { get; set; }

    public string? Network { get; set; }

    public string? AdUnitId { get; set; }

    public void OnDeserialize() { }

    public bool CanRun() => BackendService.Instance.IsConnected && !string.IsNullOrWhiteSpace(BackendService.Instance.PlayerId);

    public async Promise RunAsync()
    {
        var report = new ReportAdEcpmDto { Ecpm = Ecpm, Network = Network ?? "", AdUnitId = AdUnitId ?? "" };
        // No answer throws an ordinary exception that counts on a retry.
        var answer = await BackendService.Instance.ReportAdEcpmAsync(report).ToPromise()
            ?? throw new IOException("ReportAdEcpm returned no response; will retry.");
        // A refusal is an answer, so it aborts the job instead of asking again.
        if (!answer.Accepted) throw new AbortJobException($"ReportAdEcpm refused ecpm={Ecpm}.");
    }
}
