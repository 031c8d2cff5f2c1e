/*
 * Checks that StorageException.From finds the fault by the HResult of an IOException; the numbers
 * are uint because 0x80070070 exceeds int, and the cast keeps their bits.
 */
namespace Dravon.Util.Tests;

public class StorageExceptionTests
{
    [Theory]
    [InlineData(28, StorageFault.Full)]
    [InlineData(0x80070070, StorageFault.Full)]
    [InlineData(0x80070020, StorageFault.InUse)] // open for another program alone
    [InlineData(0x80070021, StorageFault.InUse)] // locked in part
    [InlineData(0x80070005, StorageFault.Denied)]
    public void The_systems_number_names_the_fault(uint number, StorageFault fault) =>
        Assert.Equal(fault, StorageException.From(new IOException("", (int)number), "")!.Fault);
}
