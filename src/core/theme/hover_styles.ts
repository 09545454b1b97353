import type { Middleware } from 'stylis'

/**
 * Limits `:hover` styles to devices with a mouse. On touch screens, the element that was tapped last counts as hovered
 * until the next tap, and the view library would then remove its background colour.
 */
export const hoverStyles: Middleware = (element) => {
  const { type, props, children } = element
  if (type !== 'rule' || !Array.isArray(props) || !Array.isArray(children)) return
  if (!props.every((selector) => selector.includes(':hover'))) return
  const within = { ...element, type: '@media', value: '@media (hover:hover)', root: element, parent: element }
  element.children = [within]
}
