/*
 * Clones component trees and checks which references lead into the copy, which stay as they were
 * and when the copy wakes. Toy refers to other objects through an array, a struct, a plain object
 * field, a list, a dictionary and an event. SetUp points these at one object inside the tree and
 * one outside; Inside and Outside read them back in a fixed order. Members marked Authored are
 * copied, and OnCreate records in Seen what the copy looked like on waking.
 */
using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Tests.Content;

public sealed class CloneTests : EngineTest
{
    [Fact]
    public void References_inside_the_tree_follow_the_copy_and_all_others_stay()
    {
        var outside = new SceneObject("outside");
        var toy = SceneObject.CreateTemplate("toy");
        var lid = SceneObject.CreateTemplate("lid").Add<Toy>();
        // The lid has to hang below the toy before cloning, because that makes it part of the tree
        // whose references are redirected.
        lid.Owner.SetParent(toy);
        var original = toy.Add<Toy>();
        original.SetUp(lid, outside);

        var copy = original.Clone();

        var copiedLid = copy.Owner.Child(0).Get<Toy>()!;
        Assert.NotSame(lid, copiedLid);
        Assert.Equal([copiedLid, copiedLid, copiedLid, copiedLid, copiedLid], copy.Inside());
        Assert.Equal([outside, outside], copy.Outside());
        Assert.Equal(5, copy.Parts[0].Weight);
        // Parts are copied one by one, since they hold references of their own, while the curve is
        // shared with the original.
        Assert.NotSame(original.Parts[0], copy.Parts[0]);
        Assert.Same(original.Fall, copy.Fall);
        // SetUp made this 1 in the original. Without the Authored mark the copy starts at 0.
        Assert.Equal(0, copy.RunTimeOnly);
        Assert.Same(copiedLid, copy.Hit.Calls[0].Target);
    }

    [Fact]
    public void A_clone_wakes_in_its_place_with_its_values_unless_it_is_switched_off()
    {
        var template = SceneObject.CreateTemplate("toy", activeSelf: false);
        template.Add<Toy>().Size = 3;
        template.Tag = "can";
        template.Layer = 4;
        var parent = new SceneObject("shelf") { LocalPosition = new(0, 10, 0), LocalScale = new(2, 2, 2) };

        var copy = template.Clone(new Vector3(0, 14, 0), Quaternion.Identity, parent).Get<Toy>()!;
        // The template is switched off, so the copy is too, and OnCreate hasn't run yet.
        Assert.Equal("", copy.Seen);
        // The position given is in the world: 14 is 4 above the shelf at 10, and the shelf's scale
        // of 2 makes that 2 locally.
        Assert.Equal(("can", 4, new Vector3(0, 2, 0)), (copy.Owner.Tag, copy.Owner.Layer, copy.Owner.LocalPosition));

        copy.Owner.SetActive(true);
        // Switching on runs OnCreate, which must already find the copied size and the final place.
        Assert.Equal("size 3 at y 14", copy.Seen);
    }

    sealed class Toy : Component
    {
        [Authored] readonly Toy?[] m_array = new Toy?[1];
        [Authored] SceneObject? m_outside;
        [Authored] Slot m_slot;
        [Authored] object? m_anything;

        [Authored] public float Size { get; set; }

        [Authored] public Curve Fall { get; set; } = Curve.Constant(1);

        [Authored] public List<Part> Parts { get; } = [];

        [Authored] public Dictionary<string, Toy> ByName { get; private set; } = [];

        [Authored] public AuthoredEvent Hit { get; } = new();

        public int RunTimeOnly { get; set; }

        public string Seen { get; private set; } = "";

        public override void OnCreate() => Seen = $"size {Size} at y {Owner.Position.Y}";

        public void SetUp(Toy inside, SceneObject outside)
        {
            (m_array[0], m_outside, m_slot, m_anything, RunTimeOnly) = (inside, outside, new Slot { Toy = inside }, inside, 1);
            // The list is declared with the abstract Part, so the copy has to keep the actual type
            // of each element.
            Parts.Add(new HeavyPart { Toy = inside, Owner = outside, Weight = 5 });
            ByName["lid"] = inside;
            Hit.Calls.Add(new AuthoredCall { Target = inside, Method = "Open" });
        }

        public object?[] Inside() => [m_array[0], m_slot.Toy, m_anything, Parts[0].Toy, ByName["lid"]];

        public object?[] Outside() => [m_outside, Parts[0].Owner];
    }

    abstract class Part
    {
        [Authored] public Toy? Toy;
        [Authored] public SceneObject? Owner;

        public abstract int Weight { get; set; }
    }

    sealed class HeavyPart : Part
    {
        [Authored] public override int Weight { get; set; }
    }

    /// <summary>
    /// A struct is copied by value, but the reference inside it must still be turned to the copied
    /// lid.
    /// </summary>
    struct Slot
    {
        [Authored] public Toy? Toy { get; set; }
    }
}
