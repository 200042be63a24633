/*
 * On creation, finds the markers below its owner, inactive ones included, and sets the material on
 * the renderers beside them; markers added later are not picked up.
 */
using Engine.Drawing;

namespace Talven.Tools.SpriteUIConversion;

/// <summary>Gives all marked sprites and effects below it one shared material with additive blending.</summary>
public sealed class AdditiveMaterialApplier : Component
{
    [Authored] Material? m_additiveMaterial;

    public override void OnCreate()
    {
        if (m_additiveMaterial == null)
        {
            Log.Warning($"[AdditiveMaterialApplier] No additive material assigned on '{Owner.Name}' — "
                + "marked renderers will stay alpha blended.", Owner);
            return;
        }

        foreach (var marker in Owner.GetAllBelow<AdditiveMaterialMarker>(includeInactive: true))
        {
            // Both kinds are tried, since one object may hold both; a marker with neither is
            // passed over.
            if (marker.Owner.TryGet(out SpriteRenderer? sprite)) sprite.Material = m_additiveMaterial;
            if (marker.Owner.TryGet(out ParticleSystem? particles)) particles.Material = m_additiveMaterial;
        }
    }
}
