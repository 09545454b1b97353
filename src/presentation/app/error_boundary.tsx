import { Component, type ReactNode } from 'react'
import { AppRetryFeedback } from '@/presentation/shared/feedback/app_retry_feedback'

interface ErrorBoundaryProps {
  onError: (error: unknown, componentStack: string) => void
  /** In place of views that nobody would miss. */
  fallback?: ReactNode
  children: ReactNode
}

/** Shows a way to try again in place of views that cannot be built, such as a page whose code did not load. */
export class ErrorBoundary extends Component<ErrorBoundaryProps, { failed: boolean }> {
  override state = { failed: false }

  static getDerivedStateFromError() {
    return { failed: true }
  }

  override componentDidCatch(error: unknown, { componentStack }: { componentStack?: string | null }) {
    this.props.onError(error, componentStack ?? '')
  }

  override render() {
    if (!this.state.failed) return this.props.children
    if (this.props.fallback !== undefined) return this.props.fallback
    return <AppRetryFeedback onRetry={() => this.setState({ failed: false })} />
  }
}
