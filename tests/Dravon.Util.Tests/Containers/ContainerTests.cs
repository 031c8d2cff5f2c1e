namespace Dravon.Util.Tests;

public class ContainerTests
{
    [Theory]
    [InlineData(3, 'a')]
    [InlineData(7, 'b')]
    [InlineData(-1, 'c')]
    [InlineData(-4, 'c')]
    public void An_index_wraps_around_its_list(int index, char item)
    {
        List<char> list = ['a', 'b', 'c'];

        Assert.Equal((item, item), (list.Get(index), list.Pop(index)));
        Assert.Equal("abc".Except([item]), list);
    }

    [Fact]
    public void Lists_add_once_fill_gaps_from_the_end_and_refuse_a_bad_swap()
    {
        List<int> list = [1, 2];
        list.AddUnique([3, 3, 1, 4]);
        ListHelper.RemoveReplaceLast(list, 2);

        Assert.Throws<InvalidOperationException>(() => list.Swap(0, 3));
        Assert.Equal([1, 4, 3], list);
    }

    [Fact]
    public void A_dynamic_array_grows_by_its_step_and_can_append_itself()
    {
        var array = new DynamicArray<int>(2, 3);
        for (var i = 1; i <= 5; i++)
            array.Add(i);
        Assert.Equal(5, array.Capacity);

        array.AddRange(array);
        Assert.Equal([1, 2, 3, 4, 5, 1, 2, 3, 4, 5], array.AsArray());
    }

    [Fact]
    public void A_ring_goes_round_its_end_and_refuses_what_does_not_fit()
    {
        var ring = new RingBuffer<int>(4);
        var three = new int[3];
        ring.Write(three);
        ring.Read(three);
        ring.Write([1, 2, 3]);

        Assert.Equal("Queue Almost Full!", Assert.Throws<IndexOutOfRangeException>(() => ring.Write([4, 5])).Message);
        ring.Read(three);
        Assert.Equal([1, 2, 3], three);
        Assert.True(ring.Empty);
    }

    [Fact]
    public void A_bag_gives_each_entry_once_a_round()
    {
        var bag = new ShuffleBag<char> { { 'a', 2 }, 'b', 'c' };

        for (var round = 0; round < 20; round++)
            Assert.Equal("aabc", string.Concat(bag.Order()));
    }

    [Fact]
    public void Interning_shares_equal_texts_but_never_swaps_those_that_only_share_a_hash()
    {
        GlobalStringCache.Enable();

        Assert.Equal(96_354, GlobalStringCache.GetHashCode("abc"));
        Assert.Equal("Aa".GetHashCodeMonoMethod(), "BB".GetHashCodeMonoMethod());
        Assert.Same(GlobalStringCache.String(new string("Aa")), GlobalStringCache.String(new string("Aa")));
        Assert.Equal("BB", GlobalStringCache.String("BB"));
        Assert.Equal("BB", GlobalStringCache.String(new System.Text.StringBuilder("BB")));
    }
}
