// The client keeps its session in the browser. If the browser blocks site data, this says so and stops the start.

/** Whether the browser allows site data. If not, reading `localStorage` already throws an error. */
function canStore() {
  try {
    return Boolean(localStorage)
  } catch {
    return false
  }
}

if (!canStore()) {
  const notice = document.querySelector('.starting')!
  notice.classList.add('stopped')
  notice.textContent =
    'Mirovane cannot start. Allow site data for this address in your browser, then reload the page.'
  throw new Error('The browser blocks site data.')
}

export {}
