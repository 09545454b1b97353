/** As much of the browser's `XMLHttpRequest` as an upload needs, for tests in Node. */
export class NodeUpload {
  readonly upload: { onload?: () => void; addEventListener: typeof EventTarget.prototype.addEventListener }
  status = 0
  responseText = ''
  onload = () => {}
  onerror = () => {}
  onprogress = () => {}
  private readonly cancel = new AbortController()
  private readonly headers = new Headers()
  private readonly target = new EventTarget()
  private answer = new Headers()
  private request = { method: '', url: '' }

  constructor() {
    this.upload = { addEventListener: this.target.addEventListener.bind(this.target) }
  }

  open(method: string, url: string) {
    this.request = { method, url }
  }

  setRequestHeader(name: string, value: string) {
    this.headers.set(name, value)
  }

  getResponseHeader(name: string) {
    return this.answer.get(name)
  }

  abort() {
    this.cancel.abort()
  }

  async send(body: Blob) {
    const { headers, cancel } = this
    const { method, url } = this.request
    try {
      const response = await fetch(url, { method, headers, body, signal: cancel.signal })
      this.responseText = await response.text()
      this.status = response.status
      this.answer = response.headers
    } catch {
      if (!cancel.signal.aborted) this.onerror()
      return
    }
    this.target.dispatchEvent(Object.assign(new Event('progress'), { loaded: body.size, total: body.size }))
    this.upload.onload?.()
    this.onload()
  }
}
