using Engine.Animation;

namespace Foundation;

/// <summary>A value for one parameter of an animator.</summary>
public sealed class AnimatorParameter
{
    [Authored] public AnimatorParameterType Type { get; set; }

    [Authored] public string Name { get; set; } = "";

    [Authored] public int IntValue { get; set; }

    [Authored] public float FloatValue { get; set; }

    [Authored] public bool BoolValue { get; set; }

    public void ApplyTo(Animator animator)
    {
        switch (Type)
        {
            case AnimatorParameterType.Integer: animator.SetInteger(Name, IntValue); break;
            case AnimatorParameterType.Float: animator.SetFloat(Name, FloatValue); break;
            case AnimatorParameterType.Boolean: animator.SetBool(Name, BoolValue); break;
            case AnimatorParameterType.Trigger: animator.SetTrigger(Name); break;
            default: throw new ArgumentOutOfRangeException(nameof(Type), $"Unknown parameter type: {Type}");
        }
    }
}
