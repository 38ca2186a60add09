import { expect, test, vi } from 'vitest'
import { defineComponent, h, ref } from 'vue'
import { VTextField } from 'vuetify/components/VTextField'
import { mount } from '../../../test/mount'
import { settle } from '../../../test/person'
import { required } from '../fields/required'
import CardDialog from './CardDialog.vue'

test('a dialog checks its fields, waits for its action, and stays until that has succeeded', async () => {
  const record = ref<{ name: string } | null>({ name: 'Goa' })
  const reason = ref('')
  const action = vi.fn<(asked: unknown) => Promise<unknown>>()
  const field = () =>
    h(VTextField, {
      label: 'Reason',
      rules: [required('Reason is required')],
      modelValue: reason.value,
      'onUpdate:modelValue': (text: string) => (reason.value = text),
    })
  const Dialog = defineComponent(
    () => () =>
      h(
        CardDialog<{ name: string } | null>,
        {
          modelValue: record.value,
          'onUpdate:modelValue': (set) => (record.value = set),
          title: 'Close region',
          confirmText: 'Close it',
          action,
        },
        { default: field },
      ),
  )
  const person = mount(Dialog, () => ({}))
  await person.click('Close it')
  await person.see('Reason is required')
  expect(action).not.toHaveBeenCalled()

  await person.fill('Reason', 'Sold')
  window.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }))
  await settle()
  expect(record.value).not.toBeNull()

  action.mockResolvedValueOnce(false)
  await person.click('Close it')
  await vi.waitFor(() => expect(action).toHaveBeenCalledWith({ name: 'Goa' }))
  await settle()
  expect(record.value).not.toBeNull()

  action.mockResolvedValueOnce(undefined)
  await person.click('Close it')
  await vi.waitFor(() => expect(record.value).toBeNull())
})
