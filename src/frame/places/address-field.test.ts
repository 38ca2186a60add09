/*
 * Mounts the address field with a stubbed Google Maps library and follows one person who types,
 * chooses a suggestion and types again. The form, the emitted positions and the search calls show
 * what the field passes on.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { mount } from '../../../test/mount'
import { settle } from '../../../test/person'
import AddressField from './AddressField.vue'

afterEach(() => vi.unstubAllGlobals())

/**
 * The longitude is the same for every place, so the latitude tells which one was chosen.
 */
const place = (text: string, latitude: number) => ({
  placePrediction: {
    text: { text },
    toPlace: () => ({ fetchFields: vi.fn(), location: { lat: () => latitude, lng: () => 73.8 } }),
  },
})

test('suggests places for the typed address, and passes on the position of the chosen one', async () => {
  const search = vi.fn(async (_: { input: string; sessionToken: object }) => ({
    suggestions: [place('Plaza, Pune', 18.5), place('Plaza, Goa', 15.3)],
  }))
  const places = {
    AutocompleteSessionToken: class {},
    AutocompleteSuggestion: { fetchAutocompleteSuggestions: search },
  }
  vi.stubGlobal('google', { maps: { importLibrary: async () => places } })

  const form = reactive({ address: '' })
  const positions: unknown[] = []
  const person = mount(AddressField, () => ({
    label: 'Address',
    modelValue: form.address,
    'onUpdate:modelValue': (text: string) => (form.address = text),
    // The field emits a promise of the position, so it is awaited before it is stored.
    onChoose: async (position: Promise<unknown>) => positions.push(await position),
  }))
  const field = document.querySelector('input')!
  async function type(text: string) {
    field.focus()
    field.value = text
    field.dispatchEvent(new Event('input', { bubbles: true }))
    await settle()
  }
  await type('Pl')
  await type('Plaza')
  expect(form.address).toBe('Plaza')
  await person.click('Plaza, Goa')
  expect(form.address).toBe('Plaza, Goa')
  await expect.poll(() => positions).toEqual([{ latitude: 15.3, longitude: 73.8 }])

  await type('Park')
  // Both searches before the choice share a session token; the next search after it has a new one.
  const [first, second, third] = search.mock.calls.map(([{ sessionToken }]) => sessionToken)
  expect([second === first, third === first]).toEqual([true, false])

  // The stub otherwise suggests both places for any text, so "Plaza, Goa" can only be gone because
  // the search failed. The typed text stays.
  search.mockRejectedValueOnce(new Error('The key is not valid'))
  await type('Park 5')
  expect([form.address, person.reads('Plaza, Goa')]).toEqual(['Park 5', false])
})
