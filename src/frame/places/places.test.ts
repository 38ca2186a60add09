import axios from 'axios'
import { afterEach, expect, test, vi } from 'vitest'
import { ref } from 'vue'
import { getCities, getStates, type AddressTarget } from './places'

afterEach(() => vi.restoreAllMocks())

const blank = (): AddressTarget => ({
  country: '',
  country_name: '',
  state: '',
  state_name: '',
  city: '',
  city_name: '',
  state_list: [],
  city_list: [],
})
const india = { code: 'IN', name: 'India' }
const nepal = { code: 'NP', name: 'Nepal' }

/** Replaces the list service. The functions in `answers` send the responses, in any order. */
function listService() {
  const answers: Record<string, (places: unknown) => void> = {}
  const get = vi.spyOn(axios, 'get').mockImplementation(
    (_, config) =>
      new Promise((resolve) => {
        const { country_code, state_code = '' } = config!.params as {
          country_code: string
          state_code?: string
        }
        answers[country_code + state_code] = (data) => resolve({ data: { data } })
      }),
  )
  return { answers, get }
}

test('ignores the states of a country that is no longer chosen', async () => {
  const { answers } = listService()
  const target = blank()
  const waiting = ref(false)
  const asked = [getStates(india, target, waiting), getStates(nepal, target, waiting)]
  expect(waiting.value).toBe(true)

  answers.NP!([{ code: 'BA', name: 'Bagmati' }])
  answers.IN!([{ code: 'GA', name: 'Goa' }])
  await Promise.all(asked)

  expect(target).toMatchObject({ country: 'NP', country_name: 'Nepal', state_list: [{ code: 'BA' }] })
  expect(waiting.value).toBe(false)
})

test('loads the cities of a state, and keeps the list if that fails', async () => {
  const { answers, get } = listService()
  const target = { ...blank(), country: 'IN', city_list: [{ code: 'PNQ', name: 'Pune' }] }
  const waiting = ref(false)
  const asked = getCities({ code: 'GA', name: 'Goa' }, target, waiting)
  answers.INGA!([{ code: 'PNJ', name: 'Panaji' }])
  await asked
  expect(get.mock.calls[0]?.[1]?.params).toEqual({ flag: 'city', country_code: 'IN', state_code: 'GA' })
  expect(target.city_list).toEqual([{ code: 'PNJ', name: 'Panaji' }])

  vi.spyOn(console, 'error').mockImplementation(() => {})
  get.mockRejectedValue(new Error('no answer'))
  await getCities({ code: 'MH', name: 'Maharashtra' }, target, waiting)
  expect(target).toMatchObject({ state: 'MH', city_list: [{ code: 'PNJ' }] })
  expect(waiting.value).toBe(false)
})
