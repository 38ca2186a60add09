import type { Router } from 'vue-router'

/** Goes back in the browser's history, or to a list if there is no previous page. */
export const stepBack = (router: Router, list: string) =>
  router.options.history.state.back ? router.back() : router.push(list)
