// To watch all `on…` properties of all elements would cost a noticeable part of every start, for the few handlers
// that are set that way.
Reflect.set(globalThis, '__Zone_disable_on_property', true)
