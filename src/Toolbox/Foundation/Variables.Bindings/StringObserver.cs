/*
 * Closes the generic observer over string, adding nothing to it.
 */
namespace Foundation;

public sealed class StringObserver : BaseObserver<string, StringVariable>;
