namespace Dravon.Util;

/// <summary>An expression that is parsed once and evaluated often, with live values known by one letter each.</summary>
public sealed class DynamicExpressionEval : ExpressionEvalBase
{
    const char NoVariable = '0';
    const float NoValue = 9999;

    readonly string workingExpression;
    readonly List<ExprCommand> workingCommandList = [];
    readonly Stack<float> workingOperandStack = new();
    readonly Stack<Func<float, float, float>> workingOperatorStack = new();
    Dictionary<char, Func<float>>? prValueAccessMap;

    public DynamicExpressionEval(string expr, IReadOnlyDictionary<char, Func<float>> getterMap)
        : this(ConvertExpression(expr), null, getterMap)
    {
    }

    /// <summary>Compiles what stood in parentheses; its operators are rewritten already.</summary>
    DynamicExpressionEval(string expr, DynamicExpressionEval? root, IReadOnlyDictionary<char, Func<float>> getterMap)
    {
        workingExpression = expr;
        MakeCommandList(root ?? this, expr, getterMap);
    }

    public string RawExpression() => workingExpression;

    /// <summary>What a variable is held against: 5 for x in "x>=5"; 9999 if nothing follows it.</summary>
    public float PRValue(char key) => prValueAccessMap?.GetValueOrDefault(key)?.Invoke() ?? NoValue;

    public void AddPRValueAccess(char key, Func<float> getter) => (prValueAccessMap ??= [])[key] = getter;

    public float Evaluate()
    {
        workingOperandStack.Clear();
        workingOperatorStack.Clear();

        var value = 0f;
        foreach (var command in workingCommandList)
            value = Execute(command, value);
        return value;
    }

    float Execute(ExprCommand command, float value)
    {
        switch (command.Command)
        {
            case ExprCommand.Cmd.Push_operand:
                value = command.Op?.OperandGet?.Invoke() ?? value;
                workingOperandStack.Push(value);
                return value;
            case ExprCommand.Cmd.Push_operator:
                workingOperatorStack.Push(
                    command.Op?.OperandMake ?? throw new InvalidOperationException("push_operator"));
                return value;
            case ExprCommand.Cmd.Pop_operator:
                return Reduce(workingOperandStack, workingOperatorStack.Pop());
            case ExprCommand.Cmd.Pop_result:
                return workingOperandStack.Pop();
            default:
                throw new InvalidOperationException();
        }
    }

    void MakeCommandList(
        DynamicExpressionEval root, string expression, IReadOnlyDictionary<char, Func<float>> getterMap)
    {
        var tokens = GetTokens(expression);
        var ranks = new Stack<int>();
        var operands = 0;
        var lastVariable = NoVariable;
        var index = 0;
        while (index < tokens.Count)
        {
            if (tokens[index] == OpenToken)
            {
                PushRightSide(new DynamicExpressionEval(GetSubExpression(tokens, ref index), root, getterMap).Evaluate);
                continue;
            }

            var token = tokens[index++];
            if (token == CloseToken)
                throw MismatchedParentheses();

            if (Rank(token[0]) is >= 0 and var rank)
            {
                while (ranks.Count > 0 && rank < ranks.Peek())
                    PopOperator();
                workingCommandList.Add(new(ExprCommand.Cmd.Push_operator, new ExprOp(null, Operation(rank))));
                ranks.Push(rank);
            }
            else if (getterMap.TryGetValue(token[0], out var variable))
            {
                PushOperand(variable);
                lastVariable = token[0];
            }
            else
            {
                var constant = ParseOperand(token);
                PushRightSide(() => constant);
            }
        }

        while (ranks.Count > 0)
            PopOperator();
        TakeOperands(1);
        workingCommandList.Add(new(ExprCommand.Cmd.Pop_result));

        void PushRightSide(Func<float> getter)
        {
            if (lastVariable != NoVariable)
                root.AddPRValueAccess(lastVariable, getter);
            lastVariable = NoVariable;
            PushOperand(getter);
        }

        void PushOperand(Func<float>? getter)
        {
            workingCommandList.Add(new(ExprCommand.Cmd.Push_operand, getter == null ? null : new ExprOp(getter, null)));
            operands++;
        }

        void PopOperator()
        {
            ranks.Pop();
            TakeOperands(2);
            workingCommandList.Add(new(ExprCommand.Cmd.Pop_operator));
            PushOperand(null);
        }

        // Counted while compiling, so that an evaluation can never run short.
        void TakeOperands(int count)
        {
            if ((operands -= count) < 0)
                throw new InvalidOperationException("Stack empty.");
        }
    }

    sealed record ExprOp(Func<float>? OperandGet, Func<float, float, float>? OperandMake);

    sealed record ExprCommand(ExprCommand.Cmd Command, ExprOp? Op = null)
    {
        public enum Cmd
        {
            /// <summary>Without an operand it pushes the result of the command before.</summary>
            Push_operand,
            Push_operator,
            Pop_operator,
            Pop_result,
        }
    }
}
