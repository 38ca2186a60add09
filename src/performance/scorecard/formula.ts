/**
 * The formulas of KPIs that follow from others: numbers, "Kpi_" with the id of a KPI, + - * / and brackets. They are
 * read here and never run as code, since anything can be pasted into one.
 */

type Symbol = '+' | '-' | '*' | '/' | '(' | ')'
type Token = { symbol: Symbol } | { value: number }

/** The value of a KPI by its id; undefined when it is not in the scorecard. */
export type Lookup = (kpi: number) => number | undefined

const TOKEN = /\s*(?:Kpi_(\d+)|(\d+\.?\d*|\.\d+)|([-+*/()]))/y

/** The KPIs that a formula names. */
export const kpisIn = (formula: string) => [...formula.matchAll(/Kpi_(\d+)/g)].map(([, id]) => Number(id))

/** What a formula comes to; undefined when it cannot be read, or names a KPI without a value. */
export function evaluate_formula(formula: string, lookup: Lookup): number | undefined {
  // The keys of the formula bar never give "--", so nobody can have meant it.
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

/** Whether as many brackets are closed as opened, of each kind. */
export function bracket_checker(formula: string): boolean {
  const count = (bracket: string) => formula.split(bracket).length
  return ['()', '[]', '{}'].every(([open, close]) => count(open!) === count(close!))
}

/** The bar with which a stored formula is opened: older ones begin with a word that is no part of them. */
export const openBar = (formula: string | null) =>
  (formula ?? '').replaceAll('Basic+', '').replaceAll('Basic +', '').replaceAll('Basic', '')

const OPERATORS = ['+', '-', '*', '/']

/** The bar after a key; undefined when the key is refused, since two operators would stand side by side. */
export function formulaKey(bar: string, key: string): string | undefined {
  if (key === 'C') return ''
  const follows = OPERATORS.includes(key) && OPERATORS.includes(bar.at(-1) ?? '')
  return follows ? undefined : bar + key
}
