/*
 * Checks how Promise and its generic form pass values, rejections and exceptions along a chain. A
 * rejection is an int code, and 0 in RejectError stands for none. Callbacks have run by the time
 * the settling call returns, so the tests assert right after it without waiting.
 */
namespace Dravon.Util.Tests;

public class PromiseTests
{
    static readonly Action Fail = () => throw new InvalidOperationException();

    [Fact]
    public void Values_travel_down_a_chain_when_its_source_resolves()
    {
        var (source, inner) = (new Promise<int>(), new Promise<string>());
        var result = 0;
        source.Then(number => (IPromise<string>)inner).Then(text => text.Length).Done(length => result = length);

        // The chain now waits for the promise that the callback returned, so result is still 0.
        source.Resolve(1);
        Assert.Equal(0, result);
        inner.Resolve("four");
        Assert.Equal(4, result);
    }

    [Fact]
    public void A_rejection_passes_catch_skips_the_rest_and_is_stopped_only_by_finally()
    {
        var calls = new List<string>();
        var chain = Promise.Sequence(
                Promise.Resolved,
                () => Promise.Rejected(4),
                () => Promise.Resolved().Then(() => calls.Add("third")))
            .Catch(error => calls.Add($"caught {error}"))
            .Then(() => calls.Add("then"));

        // Catch sees the 4 but hands it on, which is why "then" is missing from calls.
        Assert.Equal(4, ErrorOf(chain));
        Assert.Equal(0, ErrorOf(chain.Finally(() => calls.Add("finally"))));
        Assert.Equal(["caught 4", "finally"], calls);
    }

    [Fact]
    public void Failures_become_codes_and_never_leave()
    {
        var twice = new Promise((resolve, _) => resolve());
        twice.Resolve();

        // The code tells where the exception arose: -1 in an executor that had not settled, -2 and
        // -3 in a Then callback of the generic and the plain promise, -4 in a Catch callback, -6
        // in an executor that had already resolved. A second Resolve gives -5.
        Assert.Equal(-1, ErrorOf(new Promise((_, _) => Fail())));
        Assert.Equal(-2, ErrorOf(Promise<int>.Resolved(1).Then(_ => Fail())));
        Assert.Equal(-3, ErrorOf(Promise.Resolved().Then(Fail)));
        Assert.Equal(-4, ErrorOf(Promise.Rejected(1).Catch(_ => Fail())));
        Assert.Equal(-5, ErrorOf(twice));
        Assert.Equal(-6, ErrorOf(new Promise((resolve, _) => (resolve + Fail)())));
    }

    [Fact]
    public void All_keeps_the_order_of_its_inputs_and_the_first_rejection()
    {
        Promise<int>[] inputs = [new(), new(), new()];
        int[] values = [];
        Promise<int>.All(inputs).Done(all => values = [.. all]);
        foreach (var index in new[] { 2, 0, 1 })
            inputs[index].Resolve(10 * index);
        Assert.Equal([0, 10, 20], values);

        var unhandled = new List<int>();
        Promise.UnhandledError += (_, failure) => unhandled.Add(failure.Error);
        // The result keeps 7 alone, yet both inputs are reported as unhandled, and its own
        // rejection adds no third entry.
        Assert.Equal(7, ErrorOf(Promise.All(Promise.Rejected(7), Promise.Rejected(8))));
        Assert.Equal([7, 8], unhandled);
    }

    static int ErrorOf(object promise) => ((PromiseBase)promise).RejectError;
}
