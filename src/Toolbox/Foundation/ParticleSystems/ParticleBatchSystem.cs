/*
 * Sorts elements into batches by material, first texture and group number. Registering creates a
 * missing batch, and unregistering finds it again by the key stored in the element.
 */
namespace Foundation.ParticleSystems;

/// <summary>Keeps one batch for each batch key. Empty batches are kept for reuse.</summary>
public static class ParticleBatchSystem
{
    static readonly Dictionary<ParticleBatchKey, ParticleBatchRenderer> s_batches = new(128);

    public static ParticleBatchKey GetBatchKey(ParticleBatchElement element)
    {
        var system = element.ParticleSystem;
        var sprites = system.Effect != null ? system.Effect.Look.Sprites : [];
        return new ParticleBatchKey(system.Material, sprites.Length > 0 ? sprites[0].Texture : null, element.GroupKey);
    }

    internal static void RegisterElement(ParticleBatchElement element)
    {
        // Stored because the material or effect may change while registered; a key computed later
        // could then miss the batch.
        var key = element.RegisteredBatchKey = GetBatchKey(element);
        if (!s_batches.TryGetValue(key, out var batch)) s_batches.Add(key, batch = new ParticleBatchRenderer());
        batch.Add(element);
    }

    internal static void UnregisterElement(ParticleBatchElement element)
    {
        // An index of -1 means there is nothing to leave.
        if (element.RegisteredBatchIndex >= 0) s_batches[element.RegisteredBatchKey].Remove(element);
    }
}
