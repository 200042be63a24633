using Engine.Drawing;

namespace Engine.Animation;

/// <summary>An animated sprite member. Its value is an index into a list of sprites, in which 0 is the original sprite.</summary>
sealed class AnimatedSprite(Func<Sprite?> get, Action<Sprite?> set) : AnimatedMember
{
    readonly List<Sprite?> m_sprites = [null];

    public override int Count => 1;

    /// <summary>Returns the index of the first one.</summary>
    public int Add(List<Sprite> sprites)
    {
        int first = m_sprites.Count;
        m_sprites.AddRange(sprites);
        return first;
    }

    public override void Read(Span<float> numbers)
    {
        m_sprites[0] = get();
        numbers[0] = 0;
    }

    public override void Write(ReadOnlySpan<float> numbers) => set(m_sprites[(int)MathF.Round(numbers[0])]);
}
