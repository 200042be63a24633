/*
 * Looks up a pipeline asset by exact name in an authored list; the first match wins, and an
 * unknown name throws ArgumentException.
 */
namespace Foundation.Async;

/// <summary>Finds the game's <see cref="AsyncPipeline"/>s by name.</summary>
public sealed class AsyncPipelineService : Service<AsyncPipelineService>
{
    [Authored] List<AsyncPipelineAsset> m_pipelineAssets = [];

    public AsyncPipelineAsset GetAsset(string name)
    {
        var asset = m_pipelineAssets.Find(asset => asset.Name == name);
        return asset != null ? asset : throw new ArgumentException($"AsyncPipelineAsset with name \"{name}\" not found.");
    }
}
