/*
 * Runs the same texts through ExpressionEval, which works out a text at once, and
 * DynamicExpressionEval, which is built once and asks its variables' functions at each Evaluate.
 * Their grouping differs from that of C#, so the table of cases is the rule to keep when either
 * one changes.
 */
namespace Dravon.Util.Tests;

public class ExpressionEvalTests
{
    /// <summary>
    /// For example, 1+1&lt;3 is 1+(1&lt;3) = 2, and 10-2+3 is 10-(2+3) = 5. Spaces do not part
    /// numbers, and 1.5 asks whether 1 differs from 5, so it gives 1.
    /// </summary>
    [Theory]
    [InlineData("1+2*3", 7)]
    [InlineData("2*3+1", 7)]
    [InlineData("(1+2)*3", 9)]
    [InlineData("1+1<3", 2)] // comparisons bind tighter than sums
    [InlineData("8-4-2", 6)] // equal ranks group from the right
    [InlineData("10-2+3", 5)]
    [InlineData("1+2-3", 0)]
    [InlineData("8/4/2", 4)]
    [InlineData("2^3^2", 512)]
    [InlineData("7%4", 3)]
    [InlineData("1/0", float.PositiveInfinity)]
    [InlineData("3 > = 2", 1)]
    [InlineData("(3>=2)&&(1<0)", 0)]
    [InlineData("((2!=2)||(2<=2))==1", 1)]
    [InlineData("2&&1", 0)] // true is exactly 1
    [InlineData("1.5", 1)] // the dot is "not equal"
    [InlineData("1 2", 12)]
    public void Both_evaluators_group_as_the_data_expects(string text, float value)
    {
        Assert.Equal(value, ExpressionEval.Eval(text));
        Assert.Equal(value, new DynamicExpressionEval(text, new Dictionary<char, Func<float>>()).Evaluate());
    }

    [Theory]
    [InlineData("(1+2", 0)]
    [InlineData("1+2)", 0)]
    [InlineData("-5", 0)]
    [InlineData("", 0)]
    [InlineData("gold", 0)]
    [InlineData("1", 100_000)] // would overflow the stack
    public void A_bad_text_is_zero_and_one_log_line(string text, int nesting)
    {
        using var log = new LogWatch();
        text = new string('(', nesting) + text + new string(')', nesting);

        Assert.Equal(0, ExpressionEval.Eval(text));
        Assert.Single(
            log.Problems, line => line.StartsWith($"ExpressionEval exception: {text} :", StringComparison.Ordinal));
    }

    [Theory]
    [InlineData("x>=5", 5)]
    [InlineData("(x>=(2+3))", 5)]
    [InlineData("5<=x", 9999)]
    public void A_compiled_text_follows_its_variable_and_knows_its_goal(string text, float goal)
    {
        var x = 4f;
        var criterion = new DynamicExpressionEval(text, new Dictionary<char, Func<float>> { ['x'] = () => x });

        Assert.Equal(0, criterion.Evaluate());
        x = 5;
        // PRValue gives the number that the variable is held against, or 9999 where it finds none:
        // for 5<=x, with the variable on the right, and for y, which the text lacks.
        Assert.Equal((1, goal, 9999), (criterion.Evaluate(), criterion.PRValue('x'), criterion.PRValue('y')));
    }
}
