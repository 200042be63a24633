/*
 * Keeps the heaps from AddMound until they are released. AddMound lets Fit size a Mound and then
 * builds its patch; RefitMound sizes it again, and ReleaseMound removes it at once or starts a
 * fade. SyncMounds moves and paints the heaps and drops the faded ones, then OrderMounds sets the
 * drawing order of heaps and bodies. A mound is in m_mounds just as long as its Patch is set, and
 * RefitMound and ReleaseMound ignore it afterwards.
 */
using System.Numerics;
using Engine.Drawing;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>The heaps in front of landed bodies, for sand that has no <see cref="SandTerrain"/>.</summary>
public sealed partial class GroundPatches
{
    /// <summary>Defaults to the poles' sprites.</summary>
    [Authored] Sprite? m_heapPatch;

    [Authored] List<Sprite> m_heapVariants = [];
    [Authored] float m_heapRiseDuration = 0.25f;

    readonly List<Mound> m_mounds = [], m_sorted = [];
    int m_moundSerial;

    /// <summary>Null without a sprite or material, or if the body has no visible mesh.</summary>
    /// <param name="visual">Shows the body.</param>
    /// <param name="follow">The heap goes along with it.</param>
    /// <param name="settleDepth">How deep the body will sink.</param>
    public Mound? AddMound(SceneObject? visual, SceneObject? follow, float settleDepth)
    {
        var camera = ArenaSpace.Camera;
        if (visual == null || camera == null || m_patch == null || m_material == null) return null;
        var position = follow != null ? follow.Position : visual.Position;
        var sprite = m_heapPatch != null
            ? PickSprite(position, m_heapPatch, m_heapVariants)
            : PickSprite(position, m_patch, m_patchVariants);
        // Alpha starts at 0, so the heap stays invisible until the caller raises it.
        var mound = new Mound { Follow = follow, BornAt = Time.Now, Serial = m_moundSerial++ };
        // Has to come before BuildPatch, which takes its noise seed from the pivot set here.
        if (!Fit(mound, sprite, visual, settleDepth, camera)) return null;
        mound.Patch = BuildPatch(sprite, visual.Name, mound.Pivot, HeapBandTop, hasDepth: false);
        mound.BodyRenderers = visual.GetAllBelow<Renderer>(includeInactive: true);
        m_mounds.Add(mound);
        return mound;
    }

    public void RefitMound(Mound? mound, SceneObject? visual, float settleDepth)
    {
        var camera = ArenaSpace.Camera;
        if (mound?.Patch != null && visual != null && camera != null) Fit(mound, mound.Patch.Sprite, visual, settleDepth, camera);
    }

    public void ReleaseMound(Mound? mound, float fadeSeconds)
    {
        if (mound?.Patch == null) return;
        // A fade starts only while ReleaseAt is still infinite, so a second call doesn't restart
        // it. A call with zero seconds removes the heap even in the middle of a fade.
        if (fadeSeconds <= 0) RemoveMound(m_mounds.IndexOf(mound));
        else if (double.IsPositiveInfinity(mound.ReleaseAt)) (mound.ReleaseAt, mound.ReleaseFade) = (Time.Now, fadeSeconds);
    }

    void RemoveMound(int index)
    {
        m_mounds[index].Patch!.Destroy();
        m_mounds[index].Patch = null;
        m_mounds.RemoveAt(index);
    }

    void SyncMounds(Camera camera)
    {
        for (int i = m_mounds.Count - 1; i >= 0; i--)
        {
            var mound = m_mounds[i];
            // With a fade of 0.5 s, 0.6 is left after 0.2 s. ReleaseFade is above zero whenever
            // ReleaseAt is finite, so the division holds.
            float left = Time.Now < mound.ReleaseAt ? 1 : 1 - (float)(Time.Now - mound.ReleaseAt) / mound.ReleaseFade;
            if (left <= 0)
            {
                RemoveMound(i);
                continue;
            }

            // Without a followed object the heap stays at its last pivot, and its body no longer
            // takes a slot in OrderMounds.
            if (mound.Follow != null) mound.Pivot = (mound.Follow.Position + mound.Offset) with { Y = m_floorHeight };
            else mound.BodyRenderers = null;
            float rise = ArenaSpace.Eased(Time.Now - mound.BornAt, m_heapRiseDuration);
            Place(mound.Patch!, mound.Pivot, mound.RimDepth + m_depthMargin, mound.Scale, camera, rise);
            PushMaterial(mound.Patch!, new Vector2(mound.Pivot.X, mound.Pivot.Z), mound.BaseRadius, 0, left * mound.Alpha);
        }

        OrderMounds(camera);
    }

    /// <summary>Sorts from far to near, with each body just behind its own heap.</summary>
    void OrderMounds(Camera camera)
    {
        int slots = 0;
        foreach (var mound in m_mounds)
        {
            mound.SortDistance = camera.DistanceOf(mound.Pivot);
            slots += mound.BodyRenderers != null ? 2 : 1;
            m_sorted.Add(mound);
        }

        // The farthest comes first. Equal distances go by serial, as List.Sort is not stable and
        // the order could change between frames.
        m_sorted.Sort(static (a, b) => (b.SortDistance, a.Serial).CompareTo((a.SortDistance, b.Serial)));
        // Two heaps with bodies and one without need 5 slots, -5 to -1, so the nearest heap ends
        // at HeapBandTop. Beyond 1000 slots the nearest ones share that order.
        int order = Math.Max(-slots, HeapBandFloor);
        foreach (var mound in m_sorted)
        {
            if (mound.BodyRenderers != null) SetBodyOrder(mound, Math.Min(order++, HeapBandTop));
            mound.Patch!.Renderer.SortingOrder = Math.Min(order++, HeapBandTop);
        }

        m_sorted.Clear();
    }

    static void SetBodyOrder(Mound mound, int order)
    {
        // BodyOrder starts at int.MinValue, so the first order is written in any case; later the
        // renderers are touched only when it changes.
        if (!mound.BodyTransparent || order == mound.BodyOrder) return;
        mound.BodyOrder = order;
        foreach (var renderer in mound.BodyRenderers!)
        {
            if (renderer != null && renderer.Material != null && renderer.Material.Queue > Material.LastSolidQueue)
                renderer.SortingOrder = order;
        }
    }
}
