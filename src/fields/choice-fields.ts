import type { Component } from 'vue';

/** Fields that take their value from somewhere else: a choice, a picker page, the host's date picker. */
export const choiceFields: Record<string, Component> = {};
