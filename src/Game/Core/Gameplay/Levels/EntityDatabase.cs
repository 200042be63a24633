using System.Collections;
using Engine.Assets;
using Engine.Loop;
using Engine.Objects;

namespace Core.Gameplay;

/// <summary>
/// The templates of everything that levels place, known by their names. Each is cloned once into a hidden pool, where its
/// computed colliders are built; the levels' entities are cloned from there.
/// </summary>
public sealed class EntityDatabase : DataAsset
{
    /// <summary>Keeps the asset and its pool for as long as the program runs.</summary>
    static EntityDatabase? s_keepAlive;

    [Authored] readonly List<Entity> m_entities = [];

    Dictionary<string, Entity>? m_lookup;
    Dictionary<string, Entity> m_warm = [];
    SceneObject? m_warmHolder;

    static EntityDatabase() => FreshStart.Add(static () => s_keepAlive = null);

    public IReadOnlyList<Entity> All => m_entities;

    public Entity? Get(string? id)
    {
        if (m_warmHolder == null) WarmUpColliders();
        if (id == null) return null;
        if (m_warm.TryGetValue(id, out var warm) && warm != null) return warm;
        return Lookup.GetValueOrDefault(id);
    }

    public bool TryGet(string? id, [System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out Entity? entity)
    {
        entity = Get(id);
        return entity != null;
    }

    /// <summary>Computes the colliders of all templates, once.</summary>
    public void WarmUpColliders()
    {
        s_keepAlive = this;
        if (m_warmHolder != null) return;
        m_warm = new Dictionary<string, Entity>(m_entities.Count);
        m_warmHolder = new SceneObject("EntityWarmPool");
        m_warmHolder.SetActive(false);
        Scenes.KeepAcrossLoads(m_warmHolder);
        var colliders = new List<IColliderWarmUp>();
        foreach (var template in m_entities)
        {
            if (template == null || template.Owner.Name.Length == 0) continue;
            var clone = template.Clone(m_warmHolder);
            clone.Owner.GetAllBelow(colliders, includeInactive: true);
            foreach (var collider in colliders) collider.WarmUp();
            m_warm[template.Owner.Name] = clone;
        }
    }

    /// <summary>
    /// Done behind the first scene, so that the first level doesn't wait for it: a template a frame, which nobody notices.
    /// </summary>
    public static IEnumerator WarmUpOnLaunch()
    {
        foreach (string file in ContentFiles.List("entities", ".xml"))
        {
            yield return null;
            Assets.Find<SceneObject>(Path.ChangeExtension(file, null));
        }

        var database = Assets.Find<EntityDatabase>("EntityDatabase");
        if (database != null) database.WarmUpColliders();
    }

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
}
