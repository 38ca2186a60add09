import { onBeforeUnmount, ref } from 'vue'

/**
 * For dialogs that are opened by a call and return the answer in a promise. It resolves to false if another
 * question replaces this one, or if the dialog is removed.
 */
export function useAnswer() {
  const shown = ref(false)
  let settle: (answer: boolean) => void = () => {}

  function ask(): Promise<boolean> {
    settle(false)
    shown.value = true
    return new Promise((resolve) => (settle = resolve))
  }

  function answer(value: boolean) {
    shown.value = false
    settle(value)
  }

  onBeforeUnmount(() => settle(false))
  return { shown, ask, answer }
}
