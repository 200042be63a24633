namespace Foundation.Tests.Services;

public sealed class DITests : StorageTest
{
    [Fact]
    public void Instances_come_into_being_when_first_asked_for()
    {
        Assert.False(DI.CanResolve<IClock>());
        var clock = DI.Resolve<IClock>();
        Assert.Same(clock, DI.Resolve<IClock>());
        Assert.IsType<Clock>(clock);
        Assert.False(DI.CanResolve<Clock>());

        DI.Bind<IClock>(new Clock());
        Assert.Contains("is already bound", Assert.Single(TakeProblems()));
        Assert.NotSame(clock, DI.Resolve<IClock>());
        DI.Dispose<IClock>();
        Assert.False(DI.TryResolve<IClock>(out _));
    }

    [Theory]
    [InlineData(typeof(IDisposable), "Consider using DefaultBindingAttribute.")]
    [InlineData(typeof(ServiceLoader), "cannot be resolved.")]
    public void What_can_not_be_created_says_why(Type type, string reason)
    {
        var resolve = typeof(DI).GetMethod(nameof(DI.Resolve))!.MakeGenericMethod(type);
        var error = Assert.Throws<System.Reflection.TargetInvocationException>(() => resolve.Invoke(null, null));
        Assert.EndsWith(reason, error.InnerException!.Message);
    }

    [DefaultBinding(typeof(Clock))]
    interface IClock;

    sealed class Clock : IClock;
}
