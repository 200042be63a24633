using System.Numerics;
using Engine.Content;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Tests.Content;

/// <summary>A component with a field of every kind that content files can write.</summary>
sealed class Sampler : Sampler<Vector2>
{
    [Authored] public float Speed { get; private set; } = 1;
    [Authored] int m_count;
    [Authored] string m_text = "";
    [Authored] Vector3 m_size;
    [Authored] Quaternion m_turn;
    [Authored] Color m_color;
    [Authored] DayOfWeek m_day;
    [Authored] Sides m_sides;
    [Authored] bool? m_choice;
    [Authored] LayerMask m_layers;
    [Authored] Curve m_curve = Curve.Constant(1);
    [Authored] Gradient? m_gradient;
    [Authored] int[] m_numbers = null!;
    [Authored] List<Vector2> m_points = [];
    [Authored] Dictionary<string, int> m_prices = [];
    [Authored] Dictionary<DayOfWeek, Prize> m_prizeOfDay = [];
    [Authored] List<Prize> m_prizes = [];
    [Authored] Prize? m_mainPrize;
    [Authored] Span m_span = new() { From = 1, To = 9 };

    public object? this[string member] => AuthoredType.Of(GetType()).Find(member)!.Get(this);
}

abstract class Sampler<T> : Component
{
    [Authored] T m_value = default!;
    [Authored] T Default { get; set; } = default!;
    [Authored] List<T> m_more = [];
}

sealed class TextSampler : Sampler<string>;

[Flags]
enum Sides
{
    Left = 1,
    Right = 2,
    Top = 4,
}

struct Span
{
    [Authored] public float From;
    [Authored] public float To { get; set; }
}

abstract class Prize
{
    [Authored] protected int m_amount = 1;

    public override string ToString() => $"{m_amount} {GetType().Name}";
}

sealed class Coins : Prize;

sealed class Gems : Prize
{
    [Authored] public string Cut { get; private set; } = "round";

    public override string ToString() => $"{base.ToString()} {Cut}";
}

[ContentName("Popup")]
sealed class SamplePopup : Component
{
    [Authored] SampleLabel m_title = null!;
    [Authored] SceneObject? m_close;
    [Authored] Component? m_other;

    public (SampleLabel Title, SceneObject? Close, Component? Other) Parts => (m_title, m_close, m_other);

    public string Calls { get; private set; } = "";

    [Callable] void Show() => Calls += "show ";

    [Callable] void Pay(int amount) => Calls += $"pay {amount} ";

    [Callable] void Paint(Color color) => Calls += color + " ";
}

sealed class SampleLabel : Component
{
    [Authored] public string Text { get; private set; } = "";
    [Authored] public float Size { get; private set; } = 20;
    [Authored] public AuthoredEvent Pressed { get; } = new();
    [Authored] public AuthoredEvent<int> Counted { get; } = new();
    [Authored] public SceneObject? Template { get; private set; }
}

class SampleAsset : DataAsset
{
    [Authored] public int Level { get; private set; }
    [Authored] public SampleAsset? Next { get; private set; }
    [Authored] public SceneObject? Toy { get; private set; }

    public int LoadedCalls { get; private set; }

    public override void OnLoaded() => LoadedCalls++;
}

sealed class SpecialAsset : SampleAsset
{
    [Authored] public AssetReference<SampleAsset>? Later { get; private set; }
}
