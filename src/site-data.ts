// The client keeps its session in the browser. If the browser blocks site data, this says so and stops the start.

/** Returns false if site data is blocked: even looking for the storage then throws an error. */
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
    'Mirovane cannot start, because the browser blocks its data. Allow site data for this address, then reload the page.'
  throw new Error('The browser blocks site data.')
}

export {}
