using System.Numerics;

namespace Core.Gameplay;

/// <summary>Where a toy stands on a platform that may itself be moving.</summary>
readonly record struct SettlePose(Platform Platform, Vector3 LocalPos, Quaternion LocalRot);
