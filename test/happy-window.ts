interface HappyWindow {
  setURL(url: string): void
  setViewport(size: { width: number }): void
}
export const happyWindow = () => (window as unknown as { happyDOM: HappyWindow }).happyDOM

export function goTo(address: string) {
  happyWindow().setURL(address)
  // The router keeps the previous page here, which may be from an earlier test.
  history.replaceState(null, '')
}
