using Engine.Input;

namespace Foundation;

/// <summary>Classifies the device as phone or tablet by its screen.</summary>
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

public enum DeviceType
{
    Editor = 0,
    Tablet = 1,
    Phone = 2,
    UnknownIOS = 3,
    Unknown = 4,
}
