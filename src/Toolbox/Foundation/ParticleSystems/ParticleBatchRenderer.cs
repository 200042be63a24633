using Engine.Drawing;

namespace Foundation.ParticleSystems;

/// <summary>
/// Draws the particles of many systems in one batch, in the order in which the systems joined, at the sorting position of the
/// first. A system whose effect was swapped for one with another texture still looks right, but costs an extra draw call.
/// </summary>
sealed class ParticleBatchRenderer : IQuadDrawable
{
    /// <summary>Particles beyond it are not shown.</summary>
    public const int Capacity = 1024;

    readonly List<ParticleBatchElement> m_elements = [];

    int ISortedDrawable.SortingLayer => First.SortingLayer;

    int ISortedDrawable.SortingOrder => First.SortingOrder;

    SortingGroup? ISortedDrawable.Group => First.Group;

    ParticleSystem First => m_elements[0].ParticleSystem;

    public void Add(ParticleBatchElement element)
    {
        if (m_elements.Count == 0) SortedDrawables.Add(this);
        element.RegisteredBatchIndex = m_elements.Count;
        element.ParticleSystem.IsBatched = true;
        m_elements.Add(element);
    }

    public void Remove(ParticleBatchElement element)
    {
        m_elements.RemoveAt(element.RegisteredBatchIndex);
        for (int i = element.RegisteredBatchIndex; i < m_elements.Count; i++) m_elements[i].RegisteredBatchIndex = i;
        element.RegisteredBatchIndex = -1;
        element.ParticleSystem.IsBatched = false;
        if (m_elements.Count == 0) SortedDrawables.Remove(this);
    }

    float ISortedDrawable.DistanceTo(Camera camera) => First.DistanceTo(camera);

    void ISortedDrawable.Draw(in DrawContext context)
    {
        int room = Capacity;
        foreach (var element in m_elements) room -= element.ParticleSystem.DrawFlat(context, room);
    }
}
