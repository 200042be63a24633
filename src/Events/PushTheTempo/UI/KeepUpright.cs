using System.Numerics;

namespace Core.LiveOps.PushTheTempo;

/// <summary>Keeps a gondola level while its wheel turns.</summary>
public sealed class KeepUpright : Component
{
    public override void OnLateUpdate() => Owner.LocalRotation = Quaternion.Inverse(Owner.Parent!.LocalRotation);
}
