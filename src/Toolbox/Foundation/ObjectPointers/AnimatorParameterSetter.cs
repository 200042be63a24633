using Engine.Animation;

namespace Foundation;

/// <summary>Gives an animator its parameters each time the object is shown, so one controller serves several objects.</summary>
public sealed class AnimatorParameterSetter : Component
{
    [Authored] Animator m_animator = null!;
    [Authored] List<AnimatorParameter> m_parameters = [];

    public override void OnEnable() => Apply();

    [Callable]
    public void Apply()
    {
        foreach (var parameter in m_parameters) parameter.ApplyTo(m_animator);
    }
}
