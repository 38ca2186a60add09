/** Returns the width of the widest text in the font of the charts: Microsoft YaHei on Windows, sans-serif elsewhere. */
export function widthOfWidest(texts: readonly string[], style: string): number {
  const paper = document.createElement('canvas').getContext('2d')!
  paper.font = `${style} 'Microsoft YaHei', sans-serif`
  return Math.max(0, ...texts.map((text) => paper.measureText(text).width))
}
