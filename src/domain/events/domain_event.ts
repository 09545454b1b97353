/** Something that has happened to messages, chats, keys or presence, told on the `DomainEventStream`. */
export abstract class DomainEvent {}
