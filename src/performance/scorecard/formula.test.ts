/*
 * Runs formulas through the parser with a small table of KPI values, then checks the helpers for
 * editing them. Invalid input must give undefined, not an exception.
 */
import { expect, test } from 'vitest'
import { bracket_checker, evaluate_formula, formulaKey, openBar } from './formula'

/**
 * The ids 1, 2 and 12 overlap on purpose: "Kpi_1+Kpi_12" is 10 + 5 = 15 only if each id is read to
 * its last digit.
 */
const values = new Map([
  [1, 10],
  [2, 4],
  [12, 5],
  [25, 3],
])

test.each([
  ['Kpi_1+Kpi_12', 15],
  ['2*Kpi_25', 6],
  ['(Kpi_1 +\n Kpi_2)/2', 7],
  ['-Kpi_1+Kpi_2', -6],
  ['Kpi_1*-Kpi_2', -40],
  ['1+2*3-4/2', 5],
  ['8-4-2', 2],
  ['.5*5.', 2.5],
  ['Kpi_1/0', Infinity],
  ['Kpi_1-', undefined],
  ['Kpi_1--Kpi_2', undefined],
  ['2Kpi_1', undefined],
  ['Kpi_1Kpi_2', undefined],
  ['Kpi_1(Kpi_2)', undefined],
  [')Kpi_1+Kpi_2(', undefined],
  ['Kpi_99', undefined],
  ['alert(1)', undefined],
  ['1.2.3', undefined],
  ['', undefined],
  ['('.repeat(100_000), undefined],
])('calculates %j as %s', (formula, value) => {
  expect(evaluate_formula(formula, (kpi) => values.get(kpi))).toBe(value)
})

test('rejects two operators in a row, and removes "Basic" from old formulas', () => {
  expect(formulaKey('Kpi_1-', '+')).toBeUndefined()
  expect(formulaKey('Kpi_1-', '(')).toBe('Kpi_1-(')
  expect(formulaKey('Kpi_1', 'C')).toBe('')
  expect(openBar('Basic+Kpi_7')).toBe('Kpi_7')
  // Only the counts are compared, not the order, so ")(" passes here, while `evaluate_formula`
  // rejects it.
  expect([')(', '(()', '[(])'].map(bracket_checker)).toEqual([true, false, true])
})
