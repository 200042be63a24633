using System.Numerics;
using Core.UI;
using Engine.Objects;
using Foundation;
using Foundation.Promises;
using Foundation.Promises.Extensions;
using Foundation.Tweening;

namespace Driver.Samples;

/// <summary>For the wallet's scene: coins burst out of this object and fly to their counter, which feels each.</summary>
public sealed class CoinFlight : Component
{
    public const int Coins = 10;

    [Authored] PoolObject m_coin = null!;
    [Authored] RewardHitFeedback m_target = null!;

    /// <param name="arrived">Called for each coin.</param>
    public void Fly(Action arrived)
    {
        for (int i = 0; i < Coins; i++) FlyOne(i, arrived).Forget();
    }

    async Promise FlyOne(int index, Action arrived)
    {
        var coin = PrefabPool.Rent(m_coin).Owner;
        coin.SetParent(Owner, keepWorldPlace: false);
        coin.LocalPosition = Vector3.Zero;
        var (sin, cos) = MathF.SinCos(index * MathF.Tau * 0.382f); // evenly about, without a pattern
        var burst = new Vector3(cos, sin, 0) * (90 + 12 * index);
        await coin.JTLocalMove(burst, 0.22f, JTEase.OutCubic);
        await Promise.Wait(0.05f * index);
        if (coin == null || m_target == null) return; // the window was closed

        var target = Vector3.Transform(m_target.Owner.Position, Owner.WorldToLocal);
        var path = new SimpleTweenPathData(burst, new Vector3(burst.X, target.Y, 0), target);
        await coin.JTLocalPathSimple(path, 0.55f, JTEase.InCubic);
        if (coin == null || m_target == null) return;
        coin.Get<PoolObject>()!.Release();
        arrived();
        m_target.PlayHit();
    }
}
