namespace Foundation;

public interface ICarrierPlugin
{
    Carrier GetCarrier();
}
