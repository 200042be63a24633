using System.Collections;
using System.Diagnostics.CodeAnalysis;
using Engine.Content;
using Engine.Loop;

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

    [Authored] readonly List<Entity> m_entities = [];

    Dictionary<string, Entity>? m_lookup;
    readonly Dictionary<string, Entity> m_warm = [];
    SceneObject? m_warmHolder;

    static EntityDatabase() => FreshStart.Add(static () => s_keepAlive = null);

    public IReadOnlyList<Entity> All => m_entities;

    Dictionary<string, Entity> Lookup
    {
        get
        {
            if (m_lookup != null) return m_lookup;
            m_lookup = new Dictionary<string, Entity>(m_entities.Count);
            foreach (var template in m_entities)
            {
                if (template != null && template.Owner.Name.Length > 0) m_lookup[template.Owner.Name] = template;
            }

            return m_lookup;
        }
    }

    public Entity? Get(string? id)
    {
        if (id == null) return null;
        var template = Lookup.GetValueOrDefault(id);
        var warm = WarmUp(template);
        return warm != null ? warm : template;
    }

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
        foreach (string[] files in ContentFiles.List("entities", ".xml").Chunk(TemplatesPerFrame))
        {
            yield return null;
            foreach (string file in files) Assets.Find<SceneObject>(Path.ChangeExtension(file, null));
        }

        var database = Assets.Find<EntityDatabase>("EntityDatabase");
        if (database == null) yield break;
        foreach (var templates in database.m_entities.Chunk(TemplatesPerFrame))
        {
            yield return null;
            foreach (var template in templates) database.WarmUp(template);
        }
    }

    /// <summary>The template's clone with its colliders, which is made at the first call.</summary>
    Entity? WarmUp(Entity? template)
    {
        if (template == null || template.Owner.Name.Length == 0) return null;
        if (m_warm.TryGetValue(template.Owner.Name, out var warm) && warm != null) return warm;
        if (m_warmHolder == null)
        {
            s_keepAlive = this;
            m_warmHolder = new SceneObject("EntityWarmPool");
            m_warmHolder.SetActive(false);
            Scenes.KeepAcrossLoads(m_warmHolder);
        }

        warm = template.Clone(m_warmHolder);
        foreach (var collider in warm.Owner.GetAllBelow<IColliderWarmUp>(includeInactive: true)) collider.WarmUp();
        return m_warm[template.Owner.Name] = warm;
    }
}
