import type { Component } from 'vue';

/** Fields whose value is edited in place. */
export const valueFields: Record<string, Component> = {};
