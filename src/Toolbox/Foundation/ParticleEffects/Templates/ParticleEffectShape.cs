/*
 * Selects how ShapeSettings.Pick places particles; values without a case give a circle.
 */
namespace Foundation.ParticleEffects;

public enum ParticleEffectShape
{
    Circle = 1,
    Line = 2,
    Box = 3,
}
