// Formulas that calculate a KPI from others. They consist of numbers, "Kpi_" with the id of a KPI, + - * /
// and brackets. They are parsed here and never run as code, because users can paste anything into them.

type Symbol = '+' | '-' | '*' | '/' | '(' | ')'
type Token = { symbol: Symbol } | { value: number }

/** Returns the value of a KPI by its id, or undefined if it is not on the scorecard. */
export type Lookup = (kpi: number) => number | undefined

const TOKEN = /\s*(?:Kpi_(\d+)|(\d+\.?\d*|\.\d+)|([-+*/()]))/y

/** Returns the ids of the KPIs in a formula. */
export const kpisIn = (formula: string) => [...formula.matchAll(/Kpi_(\d+)/g)].map(([, id]) => Number(id))

/** Returns the result of a formula, or undefined if it is invalid or contains an unknown KPI. */
export function evaluate_formula(formula: string, lookup: Lookup): number | undefined {
  // The buttons of the formula bar never produce "--" or "++", so these must be mistakes.
  if (/\+\+|--/.test(formula)) return undefined
  const tokens = tokensOf(formula.trimEnd(), lookup)
  if (!tokens) return undefined
  let place = 0

  const next = () => tokens[place]
  function takes(...symbols: Symbol[]): Symbol | undefined {
    const token = next()
    if (!token || !('symbol' in token) || !symbols.includes(token.symbol)) return undefined
    place++
    return token.symbol
  }

  function sum(): number {
    let value = product()
    for (let sign = takes('+', '-'); sign; sign = takes('+', '-')) {
      value = sign === '+' ? value + product() : value - product()
    }
    return value
  }

  function product(): number {
    let value = factor()
    for (let sign = takes('*', '/'); sign; sign = takes('*', '/')) {
      value = sign === '*' ? value * factor() : value / factor()
    }
    return value
  }

  function factor(): number {
    const sign = takes('+', '-')
    if (sign) return sign === '-' ? -factor() : factor()
    if (takes('(')) {
      const value = sum()
      if (!takes(')')) throw new SyntaxError('A bracket is not closed')
      return value
    }
    const token = next()
    if (!token || !('value' in token)) throw new SyntaxError('A value is missing')
    place++
    return token.value
  }

  try {
    const value = sum()
    return place === tokens.length ? value : undefined
  } catch {
    return undefined
  }
}

function tokensOf(formula: string, lookup: Lookup): Token[] | undefined {
  const tokens: Token[] = []
  TOKEN.lastIndex = 0
  while (TOKEN.lastIndex < formula.length) {
    const [, kpi, number, symbol] = TOKEN.exec(formula) ?? []
    const value = kpi ? lookup(Number(kpi)) : Number(number)
    if (symbol) tokens.push({ symbol: symbol as Symbol })
    else if ((kpi || number) && value !== undefined) tokens.push({ value })
    else return undefined
  }
  return tokens
}

/** Whether each kind of bracket is closed as often as it is opened. */
export function bracket_checker(formula: string): boolean {
  const count = (bracket: string) => formula.split(bracket).length
  return ['()', '[]', '{}'].every(([open, close]) => count(open!) === count(close!))
}

/** Returns a saved formula for editing. Old ones contain the word "Basic", which has no meaning. */
export const openBar = (formula: string | null) =>
  (formula ?? '').replaceAll('Basic+', '').replaceAll('Basic +', '').replaceAll('Basic', '')

const OPERATORS = ['+', '-', '*', '/']

/** Returns the formula after a button is pressed, or undefined if two operators would be in a row. */
export function formulaKey(bar: string, key: string): string | undefined {
  if (key === 'C') return ''
  const follows = OPERATORS.includes(key) && OPERATORS.includes(bar.at(-1) ?? '')
  return follows ? undefined : bar + key
}
