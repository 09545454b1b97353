import type { Middleware } from 'stylis'

/**
 * Leaves the look of what is under a pointer to devices that have one. For a touch screen, what was tapped last is
 * under it until the next tap; there the view library takes all colour away, also the element's own.
 */
export const hoverStyles: Middleware = (element) => {
  const { type, props, children } = element
  if (type !== 'rule' || !Array.isArray(props) || !Array.isArray(children)) return
  if (!props.every((selector) => selector.includes(':hover'))) return
  const within = { ...element, type: '@media', value: '@media (hover:hover)', root: element, parent: element }
  element.children = [within]
}
