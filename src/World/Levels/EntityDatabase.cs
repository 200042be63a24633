using System.Collections;
using System.Diagnostics.CodeAnalysis;
using Engine.Content;

namespace Core.Gameplay;

/// <summary>
/// The templates of everything that levels place, known by their names. Each is cloned once into a hidden pool, where its
/// computed colliders are built; the levels' entities are cloned from there.
/// </summary>
public sealed class EntityDatabase : DataAsset
{
    const int TemplatesPerFrame = 3;

    /// <summary>Keeps the asset and its pool for as long as the program runs.</summary>
    static EntityDatabase? s_keepAlive;

    /// <summary>
    /// Each is loaded when a level first needs it: all together would hold up a new player's first level for a third of a second.
    /// </summary>
    [Authored] readonly List<TemplateReference> m_entities = [];

    readonly Dictionary<string, Entity> m_warm = [];
    Dictionary<string, TemplateReference>? m_lookup;
    SceneObject? m_warmHolder;

    public IEnumerable<Entity> All => m_entities.Select(Load).OfType<Entity>();

    Dictionary<string, TemplateReference> Lookup => m_lookup ??=
        m_entities.GroupBy(NameOf).ToDictionary(static named => named.Key, static named => named.Last());

    public Entity? Get(string? id) => id != null && Lookup.TryGetValue(id, out var template) ? WarmUp(template) : null;

    public bool TryGet(string? id, [NotNullWhen(true)] out Entity? entity)
    {
        entity = Get(id);
        return entity != null;
    }

    /// <summary>Computes the colliders of all templates, once.</summary>
    public void WarmUpColliders()
    {
        foreach (var template in m_entities) WarmUp(template);
    }

    /// <summary>
    /// Runs after the first scene has loaded, a few templates per frame, so that the first level doesn't wait for it.
    /// </summary>
    public static IEnumerator WarmUpOnLaunch()
    {
        var database = Assets.Find<EntityDatabase>("EntityDatabase");
        if (database == null) yield break;
        foreach (var templates in database.m_entities.Chunk(TemplatesPerFrame))
        {
            yield return null;
            foreach (var template in templates) database.WarmUp(template);
        }
    }

    static string NameOf(TemplateReference template) => template.Key[(template.Key.LastIndexOf('/') + 1)..];

    /// <summary>Null if its file is damaged: levels are then built without it.</summary>
    static Entity? Load(TemplateReference reference)
    {
        var template = Assets.Find<SceneObject>(reference.Key);
        return template != null ? template.Get<Entity>() : null;
    }

    /// <summary>The template's clone with its colliders, which is made at the first call.</summary>
    Entity? WarmUp(TemplateReference reference)
    {
        string name = NameOf(reference);
        if (m_warm.TryGetValue(name, out var warm) && warm != null) return warm;
        var template = Load(reference);
        if (template == null) return null;
        if (m_warmHolder == null)
        {
            s_keepAlive = this;
            m_warmHolder = new SceneObject("EntityWarmPool");
            m_warmHolder.SetActive(false);
            Scenes.KeepAcrossLoads(m_warmHolder);
        }

        warm = template.Clone(m_warmHolder);
        foreach (var collider in warm.Owner.GetAllBelow<IColliderWarmUp>(includeInactive: true)) collider.WarmUp();
        return m_warm[name] = warm;
    }
}
