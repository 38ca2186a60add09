import { onBeforeUnmount, ref } from 'vue'

/** A dialog that is asked by a call and answers through its promise; nobody is left waiting for ever. */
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
