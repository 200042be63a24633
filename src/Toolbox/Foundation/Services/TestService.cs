namespace Foundation;

/// <summary>Does nothing in each frame. Put into a list of services, it shows what being called costs.</summary>
public sealed class TestService : Service<TestService>
{
    public override bool NeedsUpdate => true;
}
