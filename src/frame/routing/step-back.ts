import type { Router } from 'vue-router'

/** One step back in the history; a page that was opened by its address has nothing behind it and goes to a list. */
export const stepBack = (router: Router, list: string) =>
  router.options.history.state.back ? router.back() : router.push(list)
