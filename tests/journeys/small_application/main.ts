// A small application that shows which version it is and whether another one waits, and loads more code on a tap.
import { ApplicationUpdate } from '@/platform/offline/application_update'

const update = new ApplicationUpdate()
const version = document.body.appendChild(document.createElement('h1'))
const apply = document.body.appendChild(document.createElement('button'))
apply.textContent = 'Update'
apply.onclick = () => update.apply()

version.textContent = import.meta.env.TAVORA_VERSION
update.isReady$.subscribe((isReady) => {
  apply.disabled = !isReady
})
void update.start(Promise.resolve())

const more = document.body.appendChild(document.createElement('button'))
more.textContent = 'More'
more.onclick = async () => {
  const { text } = await import('./more')
  document.body.append(text)
}

const rare = document.body.appendChild(document.createElement('button'))
rare.textContent = 'Rare'
rare.onclick = async () => {
  const text = await import('./rare').then(
    ({ text }) => text,
    () => 'Not there',
  )
  document.body.append(text)
}
