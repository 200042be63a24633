using Engine.Input;

namespace Foundation;

/// <summary>Tells by the screen whether the device is a phone or a tablet.</summary>
public static class DeviceTypeUtility
{
    const float SmallestTablet = 6.5f;
    const float MostSlender = 2;

    public static float DeviceDiagonalSizeInInches() => Screen.Dpi > 0 ? Screen.Size.Length() / Screen.Dpi : 0;

    public static DeviceType GetDeviceType()
    {
        float longer = Math.Max(Screen.Width, Screen.Height), shorter = Math.Min(Screen.Width, Screen.Height);
        return DeviceDiagonalSizeInInches() > SmallestTablet && longer / shorter < MostSlender
            ? DeviceType.Tablet
            : DeviceType.Phone;
    }
}
