using Engine.Objects;

namespace Foundation.Tests.Pooling;

public sealed class PrefabPoolTests : RuntimeTest
{
    readonly PoolObject m_template = SceneObject.CreateTemplate("Coin").Add<PoolObject>();

    [Fact]
    public void A_returned_instance_hides_below_its_pool_and_is_the_next_to_be_lent()
    {
        m_template.Owner.Add<Ringer>();
        var first = PrefabPool.Rent(m_template);
        var second = PrefabPool.Rent(m_template);
        var hand = new SceneObject("Hand");
        first.Owner.SetParent(hand);
        Assert.True(first.Owner.IsActive);
        Assert.Equal("RuntimePool_Coin", second.Owner.Parent!.Name);

        hand.SetActive(false);
        first.Release();
        first.Release();
        Assert.False(first.Owner.IsActive);
        Assert.Same(second.Owner.Parent, first.Owner.Parent);
        Assert.Same(first, PrefabPool.Rent(m_template));
        Assert.NotSame(first, PrefabPool.Rent(m_template));
        Assert.Equal(2, first.Get<Ringer>()!.Rings);   // only for those who rent it, not when it is made or comes back
        Assert.False(PrefabPool.Rent(m_template, preventAutoSetActive: true).Owner.IsActive);
    }

    [Fact]
    public void An_instance_that_returns_itself_when_it_is_hidden_is_lent_once()
    {
        m_template.Owner.Add<Leaver>();
        PrefabPool.Rent(m_template).Release();
        Assert.NotSame(PrefabPool.Rent(m_template), PrefabPool.Rent(m_template));
    }

    [Fact]
    public void An_instance_goes_back_by_itself_unless_somebody_else_has_it_by_then()
    {
        m_template.AutoReturnAfterMs = 500;
        var instance = PrefabPool.Rent(m_template);
        Play(0.3f);
        instance.Release();
        Assert.Same(instance, PrefabPool.Rent(m_template));
        Play(0.3f);
        Assert.True(instance.InUse);
        Play(0.3f);
        Assert.False(instance.InUse);
    }

    [Fact]
    public void A_derived_instance_says_itself_how_long_it_stays()
    {
        var instance = PrefabPool.Rent(SceneObject.CreateTemplate("Flash").Add<Flash>());
        Play(0.15f);
        Assert.False(instance.InUse);
    }

    [Fact]
    public void A_scene_that_ends_takes_its_instances_along()
    {
        var menu = new SceneObject("Menu");
        Scenes.KeepAcrossLoads(menu);
        var available = PrefabPool.Rent(m_template);
        var rented = PrefabPool.Rent(m_template);
        var held = PrefabPool.Rent(m_template);
        held.Owner.SetParent(menu);
        var atTheTop = PrefabPool.Rent(m_template);
        atTheTop.Owner.SetParent(null);
        Scenes.KeepAcrossLoads(atTheTop.Owner);
        available.Release();

        Scenes.Unload(Scenes.Active);
        Play(0.1f);
        Assert.True(available == null && rented == null);
        Assert.True(held.Owner.IsActive && atTheTop.Owner.IsActive);   // others have them, until they give them back
        held.Release();
        Assert.True(held == null);
        Assert.Empty(menu.Children.ToArray());
        Assert.NotNull(PrefabPool.Rent(m_template).Pool);
    }

    [Theory]
    [InlineData(0.5f, 5, 7, 2, 4)]
    [InlineData(0.2f, 3, 1, 1, 1)]
    public void Devices_with_less_memory_have_smaller_pools(float multiplier, int min, int max, int scaledMin, int scaledMax)
    {
        PrefabPool.CapacityMultiplier = multiplier;
        var pool = CreatePool(min, max);
        Assert.Equal((scaledMin, scaledMin, scaledMax), (pool.AvailableCount, pool.MinCapacity, pool.MaxCapacity));
    }

    [Fact]
    public void Truncating_keeps_what_was_used_last()
    {
        var pool = CreatePool(0, 3);
        var instances = Enumerable.Range(0, 8).Select(_ => PrefabPool.Rent(m_template)).ToArray();
        foreach (var instance in instances[..6]) instance.Release();
        Assert.Equal(5, PrefabPool.TruncateAll());
        Assert.Equal([false, true, true, true], instances[4..].Select(static i => i != null));

        PrefabPool.Rent(m_template);
        PrefabPool.Rent(m_template);
        Assert.Equal(0, pool.Truncate());
        Assert.Contains("items in use. Removing all items that are not in use (0). (Pool | 0/4)", Assert.Single(TakeProblems()));
    }

    [Fact]
    public void Mistakes_are_reported_and_cost_nothing_but_the_instance()
    {
        var pool = CreatePool(1, 1);
        var instance = PrefabPool.Rent(m_template);
        PrefabPool.ReturnInstance(instance);
        PrefabPool.ReturnInstance(instance);
        Assert.Equal("Pool object is not in use, cannot return to pool. (Pool | 1/1)", Assert.Single(TakeProblems()));

        instance.Owner.Destroy();
        Assert.NotSame(instance, pool.Rent());
        Assert.StartsWith("Pooled object is invalid.", Assert.Single(TakeProblems()));

        var stray = new SceneObject("Stray").Add<PoolObject>();
        stray.Release();
        Assert.True(stray == null);
        Assert.StartsWith("Template is null for instance Stray", Assert.Single(TakeProblems()));
    }

    PrefabPool CreatePool(int min, int max)
    {
        var template = SceneObject.CreateTemplate("Pool").Add<PrefabPool>();
        (template.Template, template.MinCapacity, template.MaxCapacity) = (m_template, min, max);
        return template.Clone();
    }

    public sealed class Ringer : Component
    {
        public int Rings { get; private set; }

        public override void OnEnable() => Rings++;
    }

    public sealed class Leaver : Component
    {
        public override void OnDisable()
        {
            if (Owner.Get<PoolObject>() is var instance && instance != null) instance.Release();
        }
    }

    sealed class Flash : PoolObject
    {
        protected internal override long OnRent()
        {
            base.OnRent();
            return 100;
        }
    }
}
